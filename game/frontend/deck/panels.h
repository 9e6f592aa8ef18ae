#pragma once

#include <optional>
#include <string>

#include "engine/canvas/scroll_view.h"
#include "game/frontend/deck/card.h"
#include "game/ui/screens/base_ui.h"
#include "game/ui/tweens/tweener.h"

class BaseDeckPanel : public BaseUI {
public:
    static void Describe(engine::TypeBuilder<BaseDeckPanel>& type) { type.Class<BaseUI>("BaseDeckPanel"); }

    virtual void ResetToNormal() = 0;

    void OnEnabled() override { ResetToNormal(); }

protected:
    void ResetCards() const;
};

// The equipped deck.
class DeckSquadPanel : public BaseDeckPanel {
public:
    static void Describe(engine::TypeBuilder<DeckSquadPanel>& type) { type.Class<BaseDeckPanel>("DeckSquadPanel"); }

    // Then only that card becomes a target, and all others look switched off until there is none any more.
    static void SetEnforceReplaceId(std::optional<std::string> id);

    void ResetToNormal() override;
    void SetToEquipTarget(const FrontEndCard& cardInitiatingSwap);
};

// The collection.
class DeckInventoryPanel : public BaseDeckPanel {
public:
    static void Describe(engine::TypeBuilder<DeckInventoryPanel>& type);

    void ResetToNormal() override;
    void SetToDragging(FrontEndCard& cardInitiatingSwap);
    void SetToInspecting() { m_blackOutTweener->PlayReverse(); }
    void SetViewportBottomPadding(float padding);

    void OnEnabled() override;
    void OnUpdate() override;

private:
    engine::Ref<Tweener> m_blackOutTweener;
    engine::Ref<engine::ScrollView> m_scrollRect;
};

// Tells when the player moves the scroll view beside it. That one's own event also comes when it glides or is resized.
class PlayerScrollListener : public engine::Component, public engine::BeginDragHandler, public engine::ScrollHandler {
public:
    static void Describe(engine::TypeBuilder<PlayerScrollListener>& type);

    void OnBeginDrag(engine::PointerEvent& /*event*/) override { Tell(); }
    void OnScroll(engine::PointerEvent& /*event*/) override { Tell(); }

private:
    void Tell();

    engine::Event<> m_onScrolled;
};
