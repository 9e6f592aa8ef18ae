/*
 * Holds small helpers without state of their own, shared by the pieces of the HUD: changes to
 * graphics, labels and timelines, questions about the match and its two sides, and a pitched
 * sound. The questions go to the GameManager singleton on each call, so its instance must exist by
 * then.
 */
#include "game/battleview/hud_parts.h"

#include <utility>

#include "engine/canvas/image.h"
#include "game/audio/playback/audio_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player.h"
#include "game/match/surroundings/match_surroundings.h"

void SetAlphaOf(engine::Graphic& graphic, float alpha) {
    engine::Color color = graphic.GetColor();
    color.a = alpha;
    graphic.SetColor(color);
}

void SetWidth(engine::RectTransform& rect, float width) {
    rect.SetSize(engine::Axis::Horizontal, width);
}

void SetPlainText(engine::TextLabel& label, std::string text) {
    // Markup goes off before the text goes in, so tags in the new text are not read as markup. It
    // stays off afterwards, which matters if the same label is later to show styled text.
    label.SetMarkup(false);
    label.SetText(std::move(text));
}

// Parts are not clamped, so values outside 0 to 1 give points outside the area. With x = -50 and
// width = 200, a part of 0.25 gives -50 + 50 = 0.
engine::Vec2 PointIn(const engine::RectTransform& area, engine::Vec2 parts) {
    const engine::Rect rect = area.GetRect();
    return {rect.x + rect.width * parts.x, rect.y + rect.height * parts.y};
}

// Progress is a share of the duration: 0.5 of a 4 second timeline sets the time to 2.
void Scrub(engine::TimelinePlayer& timeline, float progress) {
    timeline.SetTime(timeline.Duration() * progress);
    timeline.Evaluate();
}

void PlayFromStart(engine::TimelinePlayer& timeline) {
    // Stopping first makes a timeline that is still running begin again.
    timeline.Stop();
    timeline.Play();
}

const MatchConfiguration& MatchConfig() {
    return GameManager::Instance()->MatchConfig();
}

// Callers have to allow for null, as HUDIntroPlayerName::OnEnabled does.
Player* SidePlayer(bool local) {
    return local ? GameManager::Instance()->GetLocalPlayer() : GameManager::Instance()->GetRemotePlayer();
}

// Callers compare a side with this by !=, which swaps the sides on the mirrored device and leaves
// them alone on others.
bool IsMirroredDevice() {
    return MatchConfig().m_isBluetoothArMatch && !GameManager::Instance()->IsArHost();
}

// Parts are paired by their position in the two hierarchies, so both need the same order; surplus
// parts of the longer one keep their looks. Inactive parts are included, so they have the right
// colours when shown later. A second call undoes the first.
void ExchangeSideColors(const engine::SceneObject& local, const engine::SceneObject& remote) {
    const auto ours = local.GetComponentsBelow<engine::Graphic>(engine::Inactive::Include);
    const auto theirs = remote.GetComponentsBelow<engine::Graphic>(engine::Inactive::Include);
    for (std::size_t part = 0; part < std::min(ours.size(), theirs.size()); ++part) {
        const engine::Color color = ours[part]->GetColor();
        ours[part]->SetColor(theirs[part]->GetColor());
        theirs[part]->SetColor(color);
        auto* const ourImage = dynamic_cast<engine::Image*>(ours[part]);
        auto* const theirImage = dynamic_cast<engine::Image*>(theirs[part]);
        // Colours have been exchanged by now; sprites follow only where both partners are images.
        if (!ourImage || !theirImage) continue;
        const engine::Ref<engine::Sprite> sprite = ourImage->GetSprite();
        ourImage->SetSprite(theirImage->GetSprite());
        theirImage->SetSprite(sprite);
    }
}

engine::Camera* BattleCamera() {
    return BattleCameras::Get().GetMainCamera();
}

// Steps add to the pitch the sound already has: from 1, three steps give 1.15. If no sound comes
// back there is nothing to pitch.
void PlayPitched(const std::string& audioId, int steps) {
    constexpr float c_pitchStep = 0.05f;
    if (AudioObject* sound = AudioController::Play(audioId))
        sound->SetPitch(sound->Pitch() + c_pitchStep * static_cast<float>(steps));
}
