/*
 * Checks that a modal whose creation failed can be requested again under the same name.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { ModalService } from './modal.service';

class EmptyComponent {}

describe('ModalService', () => {
  it('tries again to create a modal after an error', async () => {
    const controller = { create: vi.fn().mockRejectedValue(new Error()) };
    TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: controller }] });
    const modals = TestBed.inject(ModalService);
    await expect(modals.open(EmptyComponent, 'Rating')).rejects.toThrow();
    // A name still held from the first failure would make this call resolve with an empty object.
    await expect(modals.open(EmptyComponent, 'Rating')).rejects.toThrow();
    expect(controller.create).toHaveBeenCalledTimes(2);
  });
});
