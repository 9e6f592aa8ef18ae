/*
 * Finds the captions for the data of a trigger, unlock, payload, completion or autocomplete kind,
 * which comes in as a bare number. Four of the methods keep a small table and leave the decision
 * to LabelsOf, which tells a kind that needs no captions from one that isn't known here. For the
 * parts of a step the tables name only kinds from the QM lists, so this game's own numbers, such
 * as 53, come out as not set up.
 */
#include "game/tutorial/model/data/kind_labels.h"

namespace {

using Labels = TutorialData_QM::Labels;

constexpr const char* c_notSetUp = "?? not set up ??";
const Labels c_noneSetUp{c_notSetUp, c_notSetUp, c_notSetUp};

// What the table says of the kind; nothing for those up to `lastWithout` that it leaves out.
template <class Kind>
Labels LabelsOf(std::span<const KindLabels<Kind>> table, int kind, Kind lastWithout, const Labels& otherwise) {
    // The table has to come first: a kind in it may also lie within the range below and would then
    // get blank captions.
    if (const std::optional<Labels> found = FindLabels(table, kind)) return *found;
    // With triggers, 1 is in the table, 3 isn't but lies within 0 to 5 and gets blanks, and 50 or
    // -1 falls through to the last line.
    if (kind >= 0 && kind <= static_cast<int>(lastWithout)) return {};
    return otherwise;
}

}  // namespace

TutorialData_QM::Labels TutorialData_QM::GetTriggerDataLabels_Editor(int triggerType) const {
    static const KindLabels<TriggerType_QM> c_labels[] = {
        {TriggerType_QM::FE_PanelShown, {"FE Panel ID"}},
        {TriggerType_QM::MessageSentToTutorials, {"Event Reference"}},
    };
    // The kind is given outright because the compiler can't deduce it from an array where a span
    // is wanted.
    return LabelsOf<TriggerType_QM>(c_labels, triggerType, TriggerType_QM::Debug_PressZ, c_noneSetUp);
}
TutorialData_QM::Labels TutorialData_QM::GetUnlockDataLabels_Editor(int unlockType) const {
    static const KindLabels<UnlockType> c_labels[] = {{UnlockType::OtherTutSetComplete, {c_specialData_tutorialName}}};
    return LabelsOf<UnlockType>(c_labels, unlockType, UnlockType::ShiftHeld, c_noneSetUp);
}
TutorialData_QM::Labels TutorialData_QM::GetPayloadDataLabels_Editor(int payloadType) const {
    static const KindLabels<PayloadType_QM> c_labels[] = {
        {PayloadType_QM::SimpleTutorialPopup, {c_specialData_dialogDefinition}},
        {PayloadType_QM::UIHighlight, {"Scene Object Name"}},
        {PayloadType_QM::UIButtonHighlightWithTooltip, {"Tooltip ID", "Lock to Btn ID (?)"}},
        {PayloadType_QM::GameplayTutorial_Dialog, {"Battle Tut ID", "Freeze time? (yes/no)"}},
        {PayloadType_QM::HUDMessage_Positioned, {"Battle Msg ID"}},
        {PayloadType_QM::DispatchMessage, {"Message ID", "Payload"}},
    };
    // The bound is 0 because the table has 1 to 6 in full; a payload added without a row gets the
    // mark for not set up twice.
    return LabelsOf<PayloadType_QM>(c_labels, payloadType, PayloadType_QM::NoPayload, {c_notSetUp, c_notSetUp});
}
std::string TutorialData_QM::GetDefaultCompletionString_Editor(int payloadType) const {
    // The cast is good for any int, and a number without a case, such as 53, takes the default.
    switch (PayloadType_QM(payloadType)) {
        case PayloadType_QM::SimpleTutorialPopup:
            return "Dismiss Any Dialog";
        case PayloadType_QM::UIHighlight:
            return "NOT CONFIGURED";
        case PayloadType_QM::UIButtonHighlightWithTooltip:
            return "Specified Button Clicked";
        case PayloadType_QM::GameplayTutorial_Dialog:
            return "Tap Anywhere";
        default:
            return "UNKNOWN PAYLOAD TYPE";
    }
}
TutorialData_QM::Labels TutorialData_QM::GetCompletionDataLabels_Editor(int completionType) const {
    static const KindLabels<CompletionType_QM> c_labels[] = {
        {CompletionType_QM::PressUIButton, {"Button ID"}},
        {CompletionType_QM::TutorialMessage, {"Message ID"}},
        {CompletionType_QM::FE_PanelClosed, {"Panel ID"}},
        {CompletionType_QM::WaitForTimer, {"Time to wait: "}},
    };
    return LabelsOf<CompletionType_QM>(c_labels, completionType, CompletionType_QM::WaitForTimer, {c_notSetUp});
}
TutorialData_QM::Labels TutorialData_QM::GetSetAutocompleteConditionDataLabels_Editor(int conditionType) const {
    return conditionType == static_cast<int>(AutocompleteConditionType_QM::None) ? Labels{} : Labels{c_notSetUp};
}
