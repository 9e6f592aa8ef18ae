/*
 * Offers and shares a web link to the unit in the details. When the details change, the buttons
 * are hidden and a routine waits for both the remote list of models and the personal invitation;
 * if the unit is on the list, it builds the link and shows the buttons. Sharing uses that stored
 * link. Link and invitation are kept for the whole process, outside any single button.
 */
#include "game/ar/ui/ar_share_experience_button.h"

#include "engine/base/process_state.h"
#include "engine/canvas/sprite.h"
#include "engine/device/data_folder.h"
#include "engine/shown/pictures/picture_edits.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/ar/model/ar_event.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/ar_unit_details.h"
#include "game/ar/model/sharing/remote_usdz_provider.h"
#include "game/core/settings/settings.h"
#include "game/core/text/text.h"
#include "game/platform/model/sharing/attribution_provider.h"
#include "game/platform/model/sharing/share_sheet.h"
#include "game/player/catalogue/unit_definition.h"
#include "services/crypto.h"

void ARModeShareExperienceButton::Describe(engine::TypeBuilder<ARModeShareExperienceButton>& type) {
    type.Class<engine::Component>("ARModeShareExperienceButton");
    type.Operation("UpdateShareArExperienceButtonVisibility",
                   &ARModeShareExperienceButton::UpdateShareArExperienceButtonVisibility);
    type.Operation("OnArShareExperienceClicked", &ARModeShareExperienceButton::OnArShareExperienceClicked);
    type.Operation("OnShareButtonClicked", &ARModeShareExperienceButton::OnShareButtonClicked);
    type.Operation("OnDialogClosed", &ARModeShareExperienceButton::OnDialogClosed);
}

namespace {

struct Links {
    std::string toShare;     // the page of the unit that is shown; empty when it has none
    std::string invitation;  // for the whole run
};

// Shared by all buttons, since the static callback for the invitation has no button to write to.
Links& Known() {
    return engine::ProcessState<Links>();
}

void ShowButtons(const ARUnitDetails& details, bool shown) {
    for (const engine::Ref<engine::SceneObject>& button : details.ShareArExperienceButtons()) {
        if (button) button->SetActive(shown);
    }
}

}  // namespace

// --- Whether there is a page

void ARModeShareExperienceButton::UpdateShareArExperienceButtonVisibility() {
    const ARUnitDetails* const details = ARUnitDetails::Current();
    if (!details) return;
    // Hidden first and shown again only by the routine, so the buttons of one unit never lead to
    // the link of the one before.
    ShowButtons(*details, false);
    Known().toShare.clear();
    // Ends a wait begun for an earlier unit, which could otherwise store its own link after this
    // one.
    StopAllRoutines();
    if (!AttributionProvider::HasInviteLinks()) return;
    // An invitation already received is used again; only an empty one is requested.
    if (Known().invitation.empty())
        AttributionProvider::GenerateUserInviteLink("USDZMiniPage", &UserInviteLinkReadyCallBack);
    StartRoutine(OfferOnceKnown(details->USDZFileName()));
}

// Only stores the text; the waiting routine notices it on a later frame.
void ARModeShareExperienceButton::UserInviteLinkReadyCallBack(const std::string& attributionUserInviteLink) {
    Known().invitation = attributionUserInviteLink;
}

// Takes the name by value because the routine outlives the call that started it.
engine::Routine ARModeShareExperienceButton::OfferOnceKnown(std::string modelName) {
    RemoteUSDZProvider::RequestUSDZ();
    while (!RemoteUSDZProvider::IsReady() || Known().invitation.empty()) co_await engine::NextFrame{};
    // Looked up again after the wait, which may span many frames in which the details can close.
    const ARUnitDetails* const details = ARUnitDetails::Current();
    if (!details || !RemoteUSDZProvider::UnitExistsRemotely(modelName)) co_return;
    // No separator is added after the homepage address, so the setting has to end with a slash.
    Known().toShare = QM::Settings::Instance().HomepageURL + "ar-experience/" + modelName + "/" +
                      CreateURLPayload(Known().invitation);
    ShowButtons(*details, true);
}

std::string ARModeShareExperienceButton::CreateURLPayload(const std::string& url) {
    constexpr std::size_t c_checkLetters = 6;
    // The check comes first and has a fixed length, so a reader can split at six letters. For the
    // text "abc" the payload is six hexadecimal digits followed by "YWJj". Changing the salt, the
    // order or the length breaks the match with whoever verifies it.
    return CalculateMD5Hash(QM::Settings::Instance().ARLinkSalt + url).substr(0, c_checkLetters) + Base64Encode(url);
}

std::string ARModeShareExperienceButton::CalculateMD5Hash(const std::string& input) {
    std::string ascii;
    for (const char letter : input) {
        const auto byte = static_cast<unsigned char>(letter);
        if (byte < 0x80) ascii += letter;
        // Bytes from 0x80 to 0xbf continue a letter and add nothing, so a letter of several bytes
        // becomes a single question mark: "né" is 6E C3 A9 and turns into "n?".
        if (byte >= 0xc0) ascii += '?';  // the first byte of another letter
    }
    return services::ToHex(services::Md5(ascii));
}

std::string ARModeShareExperienceButton::Base64Encode(const std::string& plainText) {
    return services::ToBase64(plainText);
}

// --- Sharing it

void ARModeShareExperienceButton::OnArShareExperienceClicked() {
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->ShowShareExperienceDialog();
}

void ARModeShareExperienceButton::OnShareButtonClicked() {
    ShareButtonPressed();
    // The dialog closes even when there was nothing to share.
    OnDialogClosed();
}

void ARModeShareExperienceButton::OnDialogClosed() {
    if (ARModeManager::IsInstanceCreated()) ARModeManager::Instance()->CloseShareExperienceDialog();
}

namespace {

// The picture under the link, as a file; none when there is no such picture.
std::filesystem::path Footer() {
    const std::string& name = ARModeManager::IsInstanceCreated()
                                  ? ARModeManager::Instance()->ImageNameToAttachToShareMessage()
                                  : std::string();
    // An empty name skips the loading altogether.
    auto* const picture = name.empty()
                              ? nullptr
                              : AssetBundles::AssetBundleManager::LoadAssetSync<engine::Texture>("ui/generic_ui", name);
    if (!picture) return {};
    // One fixed name, so each share replaces the picture of the last.
    const std::filesystem::path file = engine::DataFolder::Path() / "cache" / "ShareArExperience.jpg";
    try {
        engine::WriteFileSafely(file, engine::ToJpeg(engine::PictureOf(*picture)));
    } catch (const engine::Error&) {
        // A picture that cannot be converted or written does not stop the sharing; the message
        // goes out without a file.
        return {};
    }
    return file;
}

}  // namespace

void ARModeShareExperienceButton::ShareButtonPressed() {
    const ARUnitDetails* const details = ARUnitDetails::Current();
    // An empty link means the routine has not finished or the unit has no page.
    if (Known().toShare.empty() || !details) return;
    const std::string name = details->UnitName();
    ShareSheet::Open(
        {.title = "Cinder Fall",
         .subject = QM::Text::GetFormatted("STR_SHARE_AR_EXPERIENCE_MESSAGE_SUBJECT", name),
         .text = QM::Text::GetFormatted("STR_SHARE_AR_EXPERIENCE_MESSAGE_BODY", name) + "  " + Known().toShare,
         .file = Footer()});
    const bool isFollowing = ARModeManager::IsInstanceCreated() && ARModeManager::Instance()->IsMocapActive();
    // Sent after the sheet is asked to open, without looking at a result, so it counts openings
    // and not completed shares. Without a unit definition nothing is sent.
    if (const UnitDefinition* const unit = details->ActiveUnitDefinition())
        SendArEvent("ArUnitUsdzShare", unit->UnitId(), isFollowing ? "true" : "false");
}
