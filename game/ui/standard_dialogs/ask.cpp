/*
 * Turns a question into a general dialog with two buttons and reduces its choice to yes or no.
 */
#include "game/ui/standard_dialogs/ask.h"

std::shared_ptr<DialogInstance_General> Ask(const Question& question, std::function<void(bool yes)> answered) {
    const auto& [first, second] = question.buttons;
    const DialogDefinition_General dialog(true, question.title.ForLabel(), question.subtitle.ForLabel(),
                                          question.body.ForLabel(), first.text.ForLabel(), second.text.ForLabel(),
                                          question.canBeClosed);
    if (!answered) return dialog.EnqueueNow();
    // The meanings are copied, as the question may be gone when the answer comes. With No on the
    // left and Yes on the right, "button1" gives true.
    return dialog.EnqueueNow([=, firstIsYes = first.isYes, secondIsYes = second.isYes](const DialogChoice& choice) {
        answered((choice == "button0" && firstIsYes) || (choice == "button1" && secondIsYes));
    });
}
