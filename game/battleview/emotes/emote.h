#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/objects/transform.h"
#include "engine/time/routine.h"
#include "game/battleview/bars/world_tracking.h"
#include "game/battleview/emotes/art.h"
#include "game/core/components/cached_component.h"
#include "game/match/players/player.h"
#include "game/match/surroundings/match_services.h"
#include "game/ui/tweens/tweener.h"

class HUDEmotesPickerPanel;

// Shows one emote of one player.
class HUDEmote : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<HUDEmote>& type);

    struct EmoteTypeMapping {
        static void Describe(engine::TypeBuilder<EmoteTypeMapping>& type);

        EmoteType type = EmoteType::Icon;
        engine::Ref<HUDEmoteArt> art;
    };

    virtual void Init(const EmoteData& emoteData, Player& sendingPlayer);
    virtual void BeginShow();
    virtual void Hide() { sceneObject().SetActive(false); }
    virtual bool IsActive() const = 0;  // sent, not just offered

    const std::string& EmoteId() const { return m_emote.emoteId; }
    Player* SendingPlayer() const { return m_sendingPlayer.Get(); }
    bool ArtIsReadyForDisplay() const { return m_artInstance && m_artInstance->IsReadyToBeDisplayed(); }

    void OnEnabled() override;

protected:
    virtual void OnEmoteClicked() {}
    virtual void OnEmoteReadyToShow() {}

    engine::Ref<HUDEmoteArt> m_artInstance;

private:
    engine::Routine Refresh();

    std::vector<EmoteTypeMapping> m_emoteTypeMappings;

    EmoteData m_emote;
    engine::Ref<Player> m_sendingPlayer;
};
const engine::EnumTable& EnumTableOf(EmoteType);

// The bubble over a general.
class HUDEmoteActive : public HUDEmote, public IHUDWorldTracking {
public:
    static void Describe(engine::TypeBuilder<HUDEmoteActive>& type);

    void BeginShow() override;
    void Hide() override;
    bool IsActive() const override { return true; }
    engine::Vec3 GetTrackedWorldPosition() override;

    void OnUpdate() override;

private:
    static constexpr float c_autoExpireInterval = 3;

    void OnEmoteReadyToShow() override;

    engine::Ref<Tweener> m_showTweener;
    engine::Ref<engine::Transform> m_resultsPositionTransform;

    bool m_hasTransitionedToResults = false;
    bool m_waitingForReadyToShow = false;
    float m_autoExpireTimer = 0;
};

// An entry of the picker.
class HUDEmotePickable : public HUDEmote {
public:
    static void Describe(engine::TypeBuilder<HUDEmotePickable>& type);

    void Init(const EmoteData& emoteData, Player& sendingPlayer) override;
    void SetParentPicker(engine::Ref<HUDEmotesPickerPanel> picker) { m_parentPicker = picker; }
    bool IsActive() const override { return false; }

private:
    void OnEmoteClicked() override;

    engine::Ref<HUDEmotesPickerPanel> m_parentPicker;
};
