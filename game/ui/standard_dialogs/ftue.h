#pragma once

#include <deque>
#include <string>
#include <vector>

#include "game/audio/mix/audio_controller_loader.h"
#include "game/audio/playback/audio_reference.h"
#include "game/ui/dialogs/dialog.h"

class TweenTextAlpha;
class TweenTextReveal;

using DialogInstance_FTUE = DialogInstance<class UIDialog_FTUE, class DialogDefinition_FTUE>;

// Someone speaks to a new player, paragraph by paragraph. Its texts are always ids; with a voice-over, each paragraph's
// id is that of its sound, too.
class DialogDefinition_FTUE : public DialogDefinition_Base<DialogInstance_FTUE> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinition_FTUE>& type);

    DialogDefinition_FTUE() = default;
    DialogDefinition_FTUE(bool preLocalised, std::string titleID, std::string bodyID, std::vector<std::string> bodyIDs,
                          bool useVO, std::string audioController);
    DialogDefinition_FTUE(engine::Ref<UIStyle_Dialog> skin, bool preLocalised, std::string titleID, std::string bodyID,
                          std::vector<std::string> bodyIDs, bool useVO, std::string audioController,
                          engine::Ref<engine::Sprite> spriteL, engine::Ref<engine::Sprite> spriteR);

    std::string TitleID, BodyID;
    std::vector<std::string> DialogExtraParagraphs;
    engine::Ref<engine::Sprite> SpriteLeft, SpriteRight;
    bool UseVO = false;
    std::string AudioController;
};

class DialogDefinitionAsset_FTUE : public DialogDefinitionAsset<DialogDefinition_FTUE> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinitionAsset_FTUE>& type);
};

// A tap shows the whole of a paragraph that is still appearing, else the next one; after the last it closes.
class UIDialog_FTUE : public UIDialog, public IAttachableAudio {
public:
    static void Describe(engine::TypeBuilder<UIDialog_FTUE>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnDismiss() override;
    AudioReference* GetAudioReference() override { return &m_voiceOver; }

    void ShowNextParagraph(bool noDelay);
    void ReplayTapToContinueTween();

    void OnUpdate() override;

private:
    static constexpr float c_voFadeOutOnDeactivate = 1;

    void SpeakParagraph();
    void OnAudioControllerLoaded();

    engine::Ref<UIText> m_title, m_body;
    engine::Ref<engine::Image> m_imageLeft, m_imageRight;
    engine::Ref<TweenTextReveal> m_tweenText;
    engine::Ref<TweenTextAlpha> m_tapTween;

    std::deque<std::string> m_paragraphIDs;
    std::string m_currentParagraphID;
    AudioReference m_voiceOver{c_voFadeOutOnDeactivate};
    AudioControllerLoaderPtr m_audioControllerLoader;  // none without a voice-over
    engine::Event<>::Token m_listening = 0;
    bool m_audioWaitingToPlay = false;
};
