#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "game/core/text/date_time_helper.h"
#include "game/social/model/donations/donation_requests.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

// The dialogs on the way to a card request, and at its end.

using DialogInstance_CardRequestRushTimer =
    DialogInstance<class UIDialog_CardRequestRushTimer, class DialogDefinition_CardRequestRushTimer>;

// The player has to wait until the next request, and may shorten that: "rushedWithCurrency", "rushedWithAdvert".
class DialogDefinition_CardRequestRushTimer : public DialogDefinition_Base<DialogInstance_CardRequestRushTimer> {
public:
    explicit DialogDefinition_CardRequestRushTimer(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin) {}
};

using DialogInstance_CardRequestUnitPicker =
    DialogInstance<class UIDialog_CardRequestUnitPicker, class DialogDefinition_CardRequestUnitPicker>;

// Closes with the card's id, or with the word for the weekend's dialog.
class DialogDefinition_CardRequestUnitPicker : public DialogDefinition_Base<DialogInstance_CardRequestUnitPicker> {
public:
    static constexpr const char* c_showWeekendConstraint = "__showWeekendConstraintDialog";

    explicit DialogDefinition_CardRequestUnitPicker(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin) {}
};

using DialogInstance_CardRequestWeekendConstraint =
    DialogInstance<class UIDialog_CardRequestWeekendConstraint, class DialogDefinition_CardRequestWeekendConstraint>;

// Tells that epic cards are requested at the weekend only.
class DialogDefinition_CardRequestWeekendConstraint
    : public DialogDefinition_Base<DialogInstance_CardRequestWeekendConstraint> {
public:
    explicit DialogDefinition_CardRequestWeekendConstraint(engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin) {}
};

using DialogInstance_CardRequestConfirmation =
    DialogInstance<class UIDialog_CardRequestConfirmation, class DialogDefinition_CardRequestConfirmation>;

class DialogDefinition_CardRequestConfirmation : public DialogDefinition_Base<DialogInstance_CardRequestConfirmation> {
public:
    explicit DialogDefinition_CardRequestConfirmation(std::string unitId, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin), UnitId(std::move(unitId)) {}

    std::string UnitId;
};

using DialogInstance_CardRequestCompletedNotice =
    DialogInstance<class UIDialog_CardRequestCompletedNotice, class DialogDefinition_CardRequestCompletedNotice>;

// A request has ended: how many cards came, and who gave them.
class DialogDefinition_CardRequestCompletedNotice
    : public DialogDefinition_Base<DialogInstance_CardRequestCompletedNotice> {
public:
    DialogDefinition_CardRequestCompletedNotice(std::string unitId, int receivedCount, int requestedCount,
                                                std::int64_t endTime, std::vector<MinimalDonator> donators,
                                                engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(true, skin),
          UnitId(std::move(unitId)),
          ReceivedCount(receivedCount),
          RequestedCount(requestedCount),
          EndTime(QM::DateTimeHelper::FromUnixTime_Milliseconds(endTime)),
          Donators(std::move(donators)) {}

    std::string UnitId;
    int ReceivedCount, RequestedCount;
    QM::DateTime EndTime;
    std::vector<MinimalDonator> Donators;
};
