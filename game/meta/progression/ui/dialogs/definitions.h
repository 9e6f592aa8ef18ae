/*
 * Carries what each season, tier and victory reward dialog must be told from the code that opens
 * it to the dialog itself. The aliases come first because every definition names its own as the
 * argument of DialogDefinition_Base, and they only forward-declare the dialog classes, so opening
 * a dialog doesn't require the header of its view. A definition stores its arguments in public
 * fields, which the dialog's Fill reads later.
 */
#pragma once

#include <string>

#include "game/ui/dialogs/dialog_definition.h"

// What the dialogs about seasons, tiers and victory rewards are told.

using DialogInstance_NewSeasonTransition =
    DialogInstance<class UIDialog_NewSeasonTransition, class DialogDefinition_NewSeasonTransition>;
using DialogInstance_SeasonsFirstTimeEntry =
    DialogInstance<class UIDialog_SeasonsFirstTimeEntry, class DialogDefinition_SeasonsFirstTimeEntry>;
using DialogInstance_SeasonsInfo = DialogInstance<class UIDialog_SeasonsInfo, class DialogDefinition_SeasonsInfo>;
using DialogInstance_TierDetail = DialogInstance<class UIDialog_TierDetail, class DialogDefinition_TierDetail>;
using DialogInstance_TierGachaDetails =
    DialogInstance<class UIDialog_TierGachaDetails, class DialogDefinition_TierGachaDetails>;
using DialogInstance_VictoryRewardsVipPassInfo =
    DialogInstance<class UIDialog_VictoryRewardsVipPassInfo, class DialogDefinition_VictoryRewardsVipPassInfo>;

class DialogDefinition_NewSeasonTransition : public DialogDefinition_Base<DialogInstance_NewSeasonTransition> {
public:
    // Both strings are text ids, not text: the dialog's Fill hands them to QM::Text::Get, so a
    // finished sentence passed here would be looked up as an id.
    DialogDefinition_NewSeasonTransition(std::string titleId, std::string descriptionId)
        : DialogDefinition_Base(true), TitleId(std::move(titleId)), DescriptionId(std::move(descriptionId)) {}

    std::string TitleId, DescriptionId;
};

class DialogDefinition_SeasonsFirstTimeEntry : public DialogDefinition_Base<DialogInstance_SeasonsFirstTimeEntry> {
public:
    DialogDefinition_SeasonsFirstTimeEntry(std::string titleId, std::string descriptionId)
        : DialogDefinition_Base(true), TitleId(std::move(titleId)), DescriptionId(std::move(descriptionId)) {}

    std::string TitleId, DescriptionId;
};

// The seasons' help.
class DialogDefinition_SeasonsInfo : public DialogDefinition_Base<DialogInstance_SeasonsInfo> {
public:
    DialogDefinition_SeasonsInfo() : DialogDefinition_Base(true) {}
};

// Beyond the look, the mode decides what follows on closing: after NewTier, UIDialog_TierDetail
// tries to show the tier's store packs, after the other two it doesn't.
enum class TierDisplayMode { NewTier, Introduction, Details };

// A tier with its new cards.
class DialogDefinition_TierDetail : public DialogDefinition_Base<DialogInstance_TierDetail> {
public:
    DialogDefinition_TierDetail(TierDisplayMode displayMode, int tierToShow)
        : DialogDefinition_Base(true), DisplayMode(displayMode), TierToShow(tierToShow) {}

    TierDisplayMode DisplayMode;
    // Matched exactly against each unit's UnlockedAtTier, so 3 lists cards that unlock at tier 3
    // and none from tiers 1 or 2.
    int TierToShow;
};

// The comets that a tier can give.
class DialogDefinition_TierGachaDetails : public DialogDefinition_Base<DialogInstance_TierGachaDetails> {
public:
    // Leaves the base to its default arguments, where the other definitions here pass true.
    explicit DialogDefinition_TierGachaDetails(int tier) : Tier(tier) {}

    // Goes to the tier view and to each comet preview, so both speak of the same tier.
    int Tier;
};

// What the pass brings along the victory rewards.
class DialogDefinition_VictoryRewardsVipPassInfo
    : public DialogDefinition_Base<DialogInstance_VictoryRewardsVipPassInfo> {
public:
    DialogDefinition_VictoryRewardsVipPassInfo() : DialogDefinition_Base(true) {}
};

using DialogInstance_WayfarerEnd = DialogInstance<class UIDialog_WayfarerEnd, class DialogDefinition_WayfarerEnd>;

// The wayfarers' track has ended with the season.
class DialogDefinition_WayfarerEnd : public DialogDefinition_Base<DialogInstance_WayfarerEnd> {
public:
    // The only definition here that lets the caller pick a skin; the default is an empty Ref,
    // handed on to the base as it is.
    explicit DialogDefinition_WayfarerEnd(engine::Ref<UIStyle_Dialog> skin = {}) : DialogDefinition_Base(true, skin) {}
};
