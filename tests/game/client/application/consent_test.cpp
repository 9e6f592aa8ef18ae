/*
 * Checks what a player meets around consent: turning a legal web page into marked-up text, both as
 * a bare function and through its dialog, what the device info answers by platform, and the
 * permission flow from advice to result. Plain tests call the functions directly, while the
 * fixtures built on RealClient drive a running client with taps and waits. How the device will
 * answer is set beforehand in process-wide objects, so it must be in place before the step that
 * reads it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/text/markup.h"
#include "game/appflow/consent/legal_page.h"
#include "game/appflow/consent/permission_handler.h"
#include "game/client/gallery/stage.h"
#include "game/platform/device_info.h"
#include "game/ui/skin/label_faults.h"
#include "game/widgets/dialogs/page_dialogs.h"
#include "services/pages/html.h"
#include "services/permissions.h"
#include "services/web_request.h"
#include "tests/game/client/application/real_client.h"

namespace {

TEST(LegalPage, OnlyTheWordsOfTheBodyAreShownAndBoldStaysBold) {
    // Each run of text gets its own pair of bold tags, so "two " and "three" come out as two pairs
    // and the italics vanish. The escaped size tag must stay visible words and not act as markup
    // in the label. The last page is six characters longer than c_largestPage, because of its body
    // tag, and gives no text at all.
    const std::pair<std::string, std::optional<std::string>> cases[] = {
        {"<html><head><title>No</title></head><body><p>One <B>two <i>three</i></B> four</p></body></html>",
         "One <b>two </b><b>three</b> four"},
        {"<body><p>Gr\xC3\xBC\xC3\x9F &amp; <!-- no --><script>no</script>bye", "Gr\xC3\xBC\xC3\x9F & bye"},
        {"<body><b>&lt;size=900&gt;</b></body>", "<b>" + engine::EscapeMarkup("<size=900>") + "</b>"},
        {"", std::nullopt},
        {"<body>" + std::string(services::c_largestPage, 'a'), std::nullopt},
    };
    for (const auto& [html, text] : cases) EXPECT_EQ(LegalPageText(html), text) << html.substr(0, 100);
}

TEST(LegalPage, AnEndlessNestingDoesNoHarm) {
    std::string html = "<body>first";
    for (int depth = 0; depth < 20'000; ++depth) html += "<b>";
    // Only the beginning is compared, so the converter is free to decide what becomes of text
    // below 20,000 open tags.
    EXPECT_THAT(LegalPageText(html + "deep"), testing::Optional(testing::StartsWith("first")));
}

class LegalWebpage : public testing::Test, public RealClient {};

TEST_F(LegalWebpage, IsFetchedFromItsAddressOrLeavesItsDots) {
    EnterFrontEnd();
    Own().GetFiles().Replace("page.html", "<body>Be <b>kind</b></body>");
    // The second file doesn't exist on the served side, and the dialog then keeps the dots it
    // shows in place of a text.
    for (const auto& [file, text] : {std::pair("page.html", "Be <b>kind</b>"), {"lost.html", "..."}}) {
        const std::string address = std::string(services::c_localFileAddress) + file;
        DialogDefinition_GDPRWebView(true, "Rules", "OK", "", address, GDPRDownloadMethod::Webpage).EnqueueNow();
        Wait(1);
        EXPECT_EQ(Find("PageText")->GetComponent<UIText>()->Text(), text);
        Tap("DLG_GDPRWebView/First");
        Wait(1);
    }
}

TEST(DeviceInfo, OnlyAnAndroidDeviceTellsItsScriptAndNetwork) {
    using engine::DeviceLanguage;
    // Locale and network are set before the platform, so the first two expectations show that they
    // count for nothing until the platform is Android.
    const DeviceInfo_QM& info = DeviceInfo_QM::Instance();
    engine::Device& device = engine::Device::Current();
    device.locale = "zh_TW";
    device.reachability = engine::NetworkReachability::ReachableViaCarrierDataNetwork;
    EXPECT_EQ(info.SelectPreferredChineseLanguage(DeviceLanguage::Chinese), DeviceLanguage::Chinese);
    EXPECT_EQ(info.GetActiveNetworkTypeString(), "WiFi");

    device.platform = "Android";
    EXPECT_EQ(info.SelectPreferredChineseLanguage(DeviceLanguage::Chinese), DeviceLanguage::ChineseTraditional);
    EXPECT_EQ(info.SelectPreferredChineseLanguage(DeviceLanguage::German), DeviceLanguage::German);
    EXPECT_EQ(info.GetActiveNetworkTypeString(), "Mobile");
    // The device is shared by the whole process, so without this later tests would still run on
    // Android.
    engine::ResetProcess();
}

class Permission : public testing::Test, public RealClient {
protected:
    using Device = services::Permissions;
    using Result = PermissionHandler::PermissionState;
    static constexpr const char* c_name = PermissionHandler::c_writeStorage;

    // The prefab has to be shown before the texts are set, because Handler() dereferences the
    // instance.
    Permission() {
        StartClientProcess();
        engine::InputSource::SetTouchSupported(true);
        UIStage::Open(QM::Language::en_GB, 1920, 1080);
        UIStage::Show("Prefabs/PermissionHandler");
        Handler().SetTitleAndBodyText(true, "Pictures", "To keep one, the game must write to your gallery.");
    }

    static PermissionHandler& Handler() { return *PermissionHandler::Instance(); }
    void Check(bool refresh = false) {
        Handler().CheckForPermission(
            c_name, [this] { ++m_finished; }, true, refresh);
    }
    // Gives the variant on show, or an empty string when no advice is open.
    static std::string Advice() {
        for (const char* variant : {"FirstTime", "Denied", "Blocked"}) {
            if (Find(std::string("Advice/") + variant)) return variant;
        }
        return {};
    }

    int m_finished = 0;
};

TEST_F(Permission, EachCheckEndsOnceAndShowsWhatSuitsThePastAnswers) {
    // The order of the rows matters, because past answers count: Denied with false gives
    // "FirstTime" in the first row but "Blocked" in the fourth. The third value of a device entry
    // is what the device answers once "Allow" is tapped.
    const struct {
        Device::Permission device;
        std::string advice;
        std::string button;
        Result result;
    } oneAfterTheOther[] = {
        {{Device::State::Denied, false, Device::State::Denied}, "FirstTime", "Allow", Result::Denied},
        {{Device::State::Denied, true}, "Denied", "Refuse", Result::Denied},
        {{Device::State::Denied, true, Device::State::Blocked}, "Denied", "Allow", Result::Blocked},
        {{Device::State::Denied, false}, "Blocked", "Settings", Result::Blocked},
        {{Device::State::Granted}, "", "", Result::Granted},  // in the settings, meanwhile
        {{Device::State::Denied, true, Device::State::Granted}, "Denied", "Allow", Result::Granted},
    };
    int checks = 0;
    for (const auto& step : oneAfterTheOther) {
        SCOPED_TRACE(checks);
        Device::Set(c_name, step.device);
        Check();
        Wait(0.1);
        EXPECT_EQ(Advice(), step.advice);
        EXPECT_THAT(LabelFaults(), testing::IsEmpty());
        if (!step.button.empty()) Tap(step.button);
        Wait(0.2);
        // The count runs on over all rows, so a check that finished twice would also fail here.
        EXPECT_EQ(m_finished, ++checks);
        EXPECT_EQ(Handler().State(), step.result);
        EXPECT_EQ(Advice(), "");
    }
    // Only the fourth row taps "Settings".
    EXPECT_EQ(Device::SettingsOpened().size(), 1u);
}

TEST_F(Permission, TheBackButtonRefusesAndTheDialogComesAgainIfThatWasAskedFor) {
    Device::Set(c_name, {Device::State::Blocked});
    // A blocked permission still reads as FirstTime until the first check has asked for it; after
    // the refusal below it reads as Blocked.
    EXPECT_EQ(QMAndroid::GetPermissionState(c_name), Result::FirstTime);
    Check(true);
    engine::InputSource::Press(engine::Key::Escape);
    engine::InputSource::Release(engine::Key::Escape);
    Wait(0.2);
    EXPECT_EQ(m_finished, 1);
    EXPECT_EQ(Advice(), "Denied");
    EXPECT_EQ(QMAndroid::GetPermissionState(c_name), Result::Blocked);

    // This request goes past the dialog, and its answer takes a moment to arrive.
    Device::Set(c_name, {Device::State::Denied, false, Device::State::Granted});
    QMAndroid::RequestPermission({c_name}, 1);
    Wait(0.1);
    EXPECT_EQ(QMAndroid::GetPermissionState(c_name), Result::Granted);
}

}  // namespace
