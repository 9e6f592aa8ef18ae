#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/canvas/canvas_component.h"
#include "engine/canvas/image.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/player/catalogue/currency_type.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/text/number_ticker.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/controls/input_field_with_error_states.h"
#include "game/widgets/currency/currency_display.h"
#include "game/widgets/currency/timers/auto_expire_timer.h"
#include "game/widgets/currency/timers/countdown_widget.h"
#include "game/widgets/currency/timers/front_end_timer.h"
#include "game/widgets/currency/timers/subtraction_effect.h"
#include "game/widgets/currency/timers/timed_objects.h"
#include "game/widgets/dialogs/message_box.h"
#include "game/widgets/display/bars/feedback_text.h"
#include "game/widgets/display/bars/progress_pips.h"
#include "game/widgets/display/bars/smooth_fill_bar.h"
#include "game/widgets/display/effects/mesh_effects.h"
#include "game/widgets/display/rarity/rarity_colors.h"
#include "game/widgets/navigation/lists/list_snap_button.h"
#include "game/widgets/navigation/lists/snappable_scroll_list.h"
#include "game/widgets/navigation/tabs/pagination.h"

// What the buttons on the pages of the widget gallery do.

class TabsDemo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<TabsDemo>& type);

    void NextPip();

    void OnStarted() override { NextPip(); }

private:
    engine::Ref<PaginationGroup> m_pips;
    int m_turns = 0;
};

// Each child of the list's content is a section.
class SectionsDemo : public SnappableScrollList {
public:
    static void Describe(engine::TypeBuilder<SectionsDemo>& type);

    void OnStarted() override;

private:
    std::vector<engine::Ref<ListSnapButton>> m_buttons;
};

// A balance of its own, which counts up when the coins arrive.
class CounterDemo : public engine::Component, public CurrencyDisplay {
public:
    static void Describe(engine::TypeBuilder<CounterDemo>& type);

    void Earn();
    void RefreshUI(bool instant, const std::string& timelineId, const PlayerData* playerData) override;

    void OnStarted() override { RefreshUI(true, {}, nullptr); }

private:
    CurrencyType m_currency = CurrencyType::softCurrency;
    engine::Ref<UITextNumberTicker> m_ticker;
    std::int64_t m_owned = 250;
};

// A price on a button, which is switched off when the player is short; beside it, what an offer saves.
class PriceDemo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PriceDemo>& type);

    void OnStarted() override;

private:
    std::string m_code;
    std::string m_storePrice, m_isoCode;  // of real money, as a platform's store would tell them
    double m_amount = 0;
    int m_before = 0;  // the offer; 0: there is none
    engine::Ref<StyledButton> m_button;
    engine::Ref<UIText> m_saving;
};

// A tap greys the card; the next burns the grey away.
class CardDemo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CardDemo>& type);

    void Toggle();

    void OnCreated() override;
    void OnUpdate() override;

private:
    engine::Ref<RarityColors> m_rarityColors;
    int m_rarity = 0;
    engine::Ref<engine::Image> m_frame, m_ground, m_icon;
    engine::Ref<BurnReveal> m_burn;
    float m_progress = 1;
};

class HomeDemo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HomeDemo>& type);

    void OpenDialog();
    void OpenNews();
    void OpenEffects();

    void OnCreated() override;

private:
    engine::Ref<engine::SceneObject> m_model;
};

// On the button that the tooltips point at.
class TooltipDemo : public engine::CanvasComponent {
public:
    static void Describe(engine::TypeBuilder<TooltipDemo>& type);

    void ShowStandard();
    void ShowExtended();
    void ShowBubble();
};

class ProgressDemo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ProgressDemo>& type);

    void Advance();
    void Rush();
    void AskToReset();

    void OnStarted() override;

private:
    void Show();

    std::vector<engine::Ref<FrontEndTimer>> m_timers;
    engine::Ref<FrontEndCountdownWidget> m_countdown;
    engine::Ref<AutoExpireTimer> m_offer;
    engine::Ref<HideByTimeRemaining> m_lastCall;
    engine::Ref<FrontEndTimerSubtractionEffect> m_subtraction;
    engine::Ref<SmoothFillBar> m_bar;
    engine::Ref<ProgressBarWithPips> m_pips;
    engine::Ref<UIColoredFeedbackText> m_feedback;
    engine::Ref<InputFieldWithErrorStates> m_name;
    engine::Ref<UIMessageBox> m_messageBox;
    int m_steps = 2;
};
