#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/tap_series.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/audio/playback/audio_reference.h"
#include "game/battleview/emotes/emote.h"
#include "game/match/players/player.h"

// Shows the emotes that players send, as long as they don't send too many.
class HUDEmotesActivePanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDEmotesActivePanel>& type);

    void Init();
    void ShowEmote(const EmoteData& emote, Player& player);
    bool IsPlayerOnCooldown(const Player& player) const;

    void OnUpdate() override;

private:
    struct SpamState {
        static constexpr float c_addedTimePerEmote = 5;
        static constexpr float c_overuseThreshold = 8;
        float m_decayingUsageTimer = 0;
        bool m_isOnCooldown = false;
    };

    engine::Ref<HUDEmoteActive> m_templateEmoteLocal;
    engine::Ref<HUDEmoteActive> m_templateEmoteRemote;

    std::map<int, AudioReference> m_emoteAudioObjects;  // both by peer id
    std::map<int, SpamState> m_playerSpamStates;
};

// The local player's emotes, and the button that opens them.
class HUDEmotesPickerPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDEmotesPickerPanel>& type);

    void Init(std::vector<EmoteData> emotes);
    void OnToggleButtonClicked();
    void SetPickerMenuVisibility(bool visible);
    bool IsOpen() const { return m_pickerRoot->IsActive(); }
    void RequestSendEmote(const std::string& emoteId);

    void OnUpdate() override;

private:
    bool IsOnCooldown() const;

    engine::Ref<HUDEmotePickable> m_pickableTemplate;
    engine::Ref<engine::SceneObject> m_pickerRoot;
    engine::Ref<HUDEmotesActivePanel> m_activePanel;
    engine::Ref<engine::Image> m_toggleButtonImage;
    engine::Ref<engine::Sprite> m_toggleButtonSpriteOpenSprite;
    engine::Ref<engine::Sprite> m_toggleButtonSpriteCloseSprite;
    engine::Ref<engine::Sprite> m_toggleButtonSpriteSpammedSprite;
    engine::Ref<engine::Sprite> m_toggleButtonSpriteDisabledSprite;
    engine::TapMoment m_toggled;
};
