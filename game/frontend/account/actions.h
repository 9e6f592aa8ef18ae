#pragma once

#include <string>

#include "engine/content/content.h"

// What the buttons for outside pages, legal texts, help and support do. Their events name this asset as the target.
class UIActions : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UIActions>& type);

    void Trigger_OpenQMwebsite();
    void Trigger_OpenPartnerWebsite();
    void Trigger_OpenCFwebsite();
    void Trigger_OpenCFDiscord();
    void Trigger_OpenRetailWebsite();
    void Trigger_OpenRetailPromoItemWebsite();
    void Trigger_RateUs();

    void Trigger_PrivacyPolicy();
    void Trigger_TermsOfUse();
    void Trigger_FAQ();  // and afterwards, if it didn't help, a mail to support

    void ShowPlayerFeed();
    void ShowGlobalLeaderboard();
    void ShowEventsDebugDialog();

private:
    std::string m_quillmossURL, m_partnerURL, m_cinderfallURL, m_cinderfallDiscordURL;
    std::string m_retailStoreURL, m_retailPromoItemURL;
};
