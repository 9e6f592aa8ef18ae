#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/audio/playback/audio_reference.h"
#include "game/meta/chests/ui/home/match_win_gacha_panel.h"

struct MatchWinGachaPanelMapping {
    static void Describe(engine::TypeBuilder<MatchWinGachaPanelMapping>& type);

    GachaVisualType m_gachaType = GachaVisualType::Unknown;
    engine::Ref<MatchWinGachaPanel> m_gachaPanelTemplate;
};

// The four comets that were won in matches. New ones land when the home screen is told to show them.
class MatchWinGachaList : public engine::Component, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<MatchWinGachaList>& type);

    static constexpr int c_gachaSlotsToDisplay = 4;

    bool HasTemplateFor(const std::string& gachaBoxType) const { return FindMapping(gachaBoxType) != nullptr; }

    AudioReference* GetAudioReference() override { return m_audioReference ? &*m_audioReference : nullptr; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnMatchWinGachaBoxesChanged(bool showNewBoxes) { StartRoutine(RefreshUI(showNewBoxes)); }
    engine::Routine RefreshUI(bool showNewBoxes);
    void SetSlot(const MatchWinGachaBox* box, int slotIndex);
    const MatchWinGachaPanelMapping* FindMapping(const std::string& gachaBoxType) const;
    MatchWinGachaPanel* GetTemplateForBox(const MatchWinGachaBox* box) const;  // by its kind; else the first one
    void PlayLoopWhileUnlocking(bool isUnlocking);
    engine::Routine AnimateUnlockCtaVFX();

    void ProcessQueuedComet();

    std::vector<MatchWinGachaPanelMapping> m_gachaPanelMappings;
    engine::Ref<engine::RectTransform> m_gachaPanelParentTransform;
    engine::Ref<CometDetailsPanel> m_cometDetailsPanel;
    float m_timeBetweenCtaVFX = 3;  // seconds for each chest
    AudioID m_audioOnCTA;
    AudioID m_audioLoopWhileUnlocking;
    float m_audioFadeOutLength = 0.5f;

    std::array<engine::Ref<MatchWinGachaPanel>, c_gachaSlotsToDisplay> m_instantiatedPanelTemplateSources;
    std::array<engine::Ref<MatchWinGachaPanel>, c_gachaSlotsToDisplay> m_instantiatedPanels;
    bool m_forceCometRefresh = false;  // a chest was opened from here: new ones are shown on the way back
    bool m_refreshingQueuedComets = false;
    engine::RoutineHandle m_animateUnlockCtaVFXRoutine;
    std::optional<AudioReference> m_audioReference;
    QM::Listening m_listening;
};
