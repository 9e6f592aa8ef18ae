/*
 * Leads the player through a speech, one paragraph at a time. Setup fills the title and pictures,
 * asks for the audio controller if there is a voice-over, queues the paragraph ids and shows the
 * first; after that, OnUpdate turns taps into progress through the queue. ShowNextParagraph moves
 * the front id into m_currentParagraphID, which names both the text and the sound. The controller
 * may load after the text appears, so SpeakParagraph either plays at once or leaves it to
 * OnAudioControllerLoaded.
 */
#include "game/ui/standard_dialogs/ftue.h"

#include <algorithm>

#include "engine/device/input.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/core/text/text.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/tweens/kinds/text.h"
#include "game/ui/ui_surroundings.h"

void DialogDefinition_FTUE::Describe(engine::TypeBuilder<DialogDefinition_FTUE>& type) {
    type.Record<DialogDefinition_Base<>>("DialogDefinition_FTUE");
    ENGINE_FIELDS(TitleID, BodyID, DialogExtraParagraphs, SpriteLeft, SpriteRight, UseVO, AudioController);
}

// For speeches without a skin or pictures of their own: those arguments go on empty.
DialogDefinition_FTUE::DialogDefinition_FTUE(bool preLocalised, std::string titleID, std::string bodyID,
                                             std::vector<std::string> bodyIDs, bool useVO, std::string audioController)
    : DialogDefinition_FTUE({}, preLocalised, std::move(titleID), std::move(bodyID), std::move(bodyIDs), useVO,
                            std::move(audioController), {}, {}) {}

DialogDefinition_FTUE::DialogDefinition_FTUE(engine::Ref<UIStyle_Dialog> skin, bool preLocalised, std::string titleID,
                                             std::string bodyID, std::vector<std::string> bodyIDs, bool useVO,
                                             std::string audioController, engine::Ref<engine::Sprite> spriteL,
                                             engine::Ref<engine::Sprite> spriteR)
    : DialogDefinition_Base(preLocalised, skin),
      TitleID(std::move(titleID)),
      BodyID(std::move(bodyID)),
      DialogExtraParagraphs(std::move(bodyIDs)),
      SpriteLeft(spriteL),
      SpriteRight(spriteR),
      UseVO(useVO),
      AudioController(std::move(audioController)) {}

void DialogDefinitionAsset_FTUE::Describe(engine::TypeBuilder<DialogDefinitionAsset_FTUE>& type) {
    DescribeAs(type, "DialogDefinitionAsset_FTUE");
}

void UIDialog_FTUE::Describe(engine::TypeBuilder<UIDialog_FTUE>& type) {
    type.Class<UIDialog>("UIDialog_FTUE");
    ENGINE_FIELDS(m_title, m_body, m_imageLeft, m_imageRight, m_tweenText, m_tapTween);
}

void UIDialog_FTUE::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    const auto* const speech = dynamic_cast<const DialogDefinition_FTUE*>(&definition);
    if (!speech) return;

    PopulateText(m_title, QM::Text::Get(speech->TitleID));
    PopulateOptionalImage(m_imageLeft, speech->SpriteLeft);
    PopulateOptionalImage(m_imageRight, speech->SpriteRight);
    if (speech->UseVO) {
        m_audioControllerLoader =
            AudioControllerAssistant::Instance()->GetAudioControllerFromName(speech->AudioController);
    }
    if (m_audioControllerLoader) {
        // Added before the first paragraph is shown, so that a load which ends later finds its
        // listener. The callback tests its reference, as the dialog may be gone by then.
        m_listening = m_audioControllerLoader->OnLoaded.Add([dialog = engine::Ref<UIDialog_FTUE>(this)] {
            if (dialog) dialog->OnAudioControllerLoaded();
        });
    }

    if (m_tweenText) m_tweenText->Reset();
    // The body comes before the extra paragraphs: body A with extras B and C is queued as A, B, C.
    // Ids still waiting from an earlier Setup are kept and continued instead.
    if (m_paragraphIDs.empty()) {
        m_paragraphIDs.assign(speech->DialogExtraParagraphs.begin(), speech->DialogExtraParagraphs.end());
        m_paragraphIDs.push_front(speech->BodyID);
    }
    ShowNextParagraph(false);
}

void UIDialog_FTUE::OnDismiss() {
    // A controller that finishes loading after this must not start a voice for a dismissed dialog.
    if (m_audioControllerLoader) m_audioControllerLoader->OnLoaded.Remove(m_listening);
    m_voiceOver.StopAudio();
    UIDialog::OnDismiss();
}

void UIDialog_FTUE::OnUpdate() {
    if (!engine::Input::PointerPressed() || !IsCurrentlyVisible() || UIConnectionLostPopup::Get().IsShown()) return;
    // While one of the dialog's own tweeners runs, a tap is dropped, so it can neither skip text
    // nor close the dialog.
    if (std::ranges::any_of(Tweeners(), [](const auto& tween) { return tween && tween->IsTweening(); })) return;

    // The order of these checks makes a tap finish the text before it moves on. With two
    // paragraphs, an impatient player needs four taps: finish, next, finish, close. One who waits
    // for each text needs two.
    if (m_tweenText && m_tweenText->IsTweening()) return m_tweenText->Skip(Tweener::Direction::Forward);
    if (m_paragraphIDs.empty()) return m_displayedInstance->CloseNow();
    ShowNextParagraph(true);
    ReplayTapToContinueTween();
}

void UIDialog_FTUE::ShowNextParagraph(bool noDelay) {
    if (m_paragraphIDs.empty()) return;
    // Kept as a member because the id leaves the queue here, but may still be needed when the
    // audio controller has loaded.
    m_currentParagraphID = m_paragraphIDs.front();
    m_paragraphIDs.pop_front();
    PopulateText(m_body, QM::Text::Get(m_currentParagraphID));
    if (m_tweenText) {
        // A paragraph that the player tapped for appears at once; the first one keeps the tween's
        // own delay.
        if (noDelay) m_tweenText->SetDelay(0);
        m_tweenText->Play(Tweener::Direction::Forward);
    }
    SpeakParagraph();
}

void UIDialog_FTUE::ReplayTapToContinueTween() {
    if (!m_tapTween) return;
    m_tapTween->Reset();
    m_tapTween->Play(Tweener::Direction::Forward);
}

void UIDialog_FTUE::SpeakParagraph() {
    if (!m_audioControllerLoader || m_voiceOver.IsPlayingAudioID(m_currentParagraphID)) return;
    m_voiceOver.StopAudio();
    // Set anew for each paragraph. If the player taps from A to B before the controller is loaded,
    // the current id is B by then, and A is never spoken.
    m_audioWaitingToPlay = !m_audioControllerLoader->IsLoaded();
    if (!m_audioWaitingToPlay) m_voiceOver.Play(m_currentParagraphID);
}

void UIDialog_FTUE::OnAudioControllerLoaded() {
    // The exchange clears the flag, so a further event does not start the same sound again.
    if (std::exchange(m_audioWaitingToPlay, false)) m_voiceOver.Play(m_currentParagraphID);
}
