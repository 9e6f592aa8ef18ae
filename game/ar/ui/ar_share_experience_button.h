#pragma once

#include <string>

#include "engine/objects/component.h"

// Shares a link to the page on the web where others see the unit of the details in their own room. Only a unit that has
// such a page offers it, and only where there are personal links of invitation.
class ARModeShareExperienceButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ARModeShareExperienceButton>& type);

    void UpdateShareArExperienceButtonVisibility();
    void OnArShareExperienceClicked();
    void OnShareButtonClicked();
    void OnDialogClosed();
    void ShareButtonPressed();

    static void UserInviteLinkReadyCallBack(const std::string& attributionUserInviteLink);

    // What the page is told: the invitation, and a check of it that only we can write.
    static std::string CreateURLPayload(const std::string& url);
    static std::string CalculateMD5Hash(const std::string& input);  // of its ASCII form, in hexadecimal digits
    static std::string Base64Encode(const std::string& plainText);

private:
    engine::Routine OfferOnceKnown(std::string modelName);
};
