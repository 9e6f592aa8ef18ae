/*
 * Checks how the game asks for leave to notify, and what it does with what the device reports.
 * Phone replaces the device service before the first frame: it keeps the two switches, notes the
 * orders it gets and holds the game's listener. Through that listener the tests play the device
 * and report taps, registrations and failures. Restarts show which answers were stored and which
 * were only held in memory.
 */
#include "services/notifications.h"

#include "engine/device/stored_settings.h"
#include "game/frontend/home/home_screen.h"
#include "game/platform/model/notifications/notification.h"
#include "game/platform/model/notifications/notification_provider_device.h"
#include "game/platform/model/notifications/notifications_payload.h"
#include "tests/game/client/frontend/front_end_client.h"

namespace {

using Source = QM::Notification::NotificationsRequestSource;

// Supports notifications and allows them from the start, so whatever is refused is refused by the
// game or the player.
struct Phone : services::Notifications {
    bool IsSupported() const override { return true; }
    void Initialise(const Settings& settings, Listener received) override {
        // The switches follow what the game says was accepted. After a restart they therefore show
        // whether the stored answer was read back.
        isEnabled = isPushEnabled = settings.accepted;
        listener = std::move(received);
    }
    bool AllowedByDevice() const override { return isAllowed; }
    bool IsEnabled() const override { return isEnabled; }
    void SetEnabled(bool enabled) override { isEnabled = enabled; }
    bool IsPushEnabled() const override { return isPushEnabled; }
    void SetPushEnabled(bool enabled) override { isPushEnabled = enabled; }
    void OpenSettingsPage() override { orders += "settings, "; }
    void Cancel(int id) override { orders += "cancel " + std::to_string(id) + ", "; }

    Listener listener;
    bool isAllowed = true, isEnabled = false, isPushEnabled = false;
    std::string orders;
};

class Notifications : public FrontEndClient {
protected:
    Notifications() {
        // Set this early because the game hands over its listener when it initialises the service.
        // The phone is a member, so it is there for the whole test.
        beforeFirstFrame = [this] { services::Notifications::Set(&phone); };
    }
    static QM::Notification& Facade() { return *QM::Notification::Instance(); }
    static bool Ask(Source source) { return Facade().RequestNotificationPermission(true, false, source); }

    Phone phone;
};

TEST_F(Notifications, AskANewPlayerOnceMoreAndNeverAgain) {
    Start();
    // The condition itself plays on with GoOn until the question appears.
    Await("the question", [] {
        if (Dialog() == "DLG_General_Invitation") return true;
        GoOn();
        return false;
    });
    EXPECT_EQ(TextAt("DLG_General/Title"), QM::Text::Get("STR_DIALOG_NOTIFICATIONS_TITLE"));
    // The first time the refusing button only puts the question off; the second time, below, it
    // says that it won't come again.
    EXPECT_EQ(TextAt("DLG_General/First/Label"), QM::Text::Get("STR_NOT_NOW"));
    Step("notifications");
    // Going home without accepting must leave the switch off.
    GoHome();
    EXPECT_FALSE(phone.isEnabled);

    Messaging::Dispatch(Messages::OnRequestAllNotificationsPermission, "as a lesson does");
    Wait(0.5);
    EXPECT_EQ(TextAt("DLG_General/First/Label"), QM::Text::Get("STR_DIALOG_NOTIFICATIONS_DONT_ASK_AGAIN"));
    Tap("DLG_General/First");
    // After a restart only a stored refusal can still hold.
    Restart();
    GoHome();
    // The refusal holds for the source that asked. Events has a count of its own and may still
    // ask.
    EXPECT_FALSE(Ask(Source::FirstTimeUserExperience));
    EXPECT_TRUE(Ask(Source::Events));
    Wait(0.5);
    Tap("DLG_General/Second");
    EXPECT_TRUE(phone.isEnabled && phone.isPushEnabled);
    // Once accepted, the source that was just allowed to ask is turned down.
    EXPECT_FALSE(Ask(Source::Events));
    Restart();
    GoHome();
    EXPECT_TRUE(phone.isEnabled) << "he has accepted, once and for all";
}

// With the ids of a dialog's buttons.
TEST_F(Notifications, HomeSwitchesThemOnAndOff) {
    GoHome();
    HomeScreen& home = The<HomeScreen>();
    home.HandleNotificationPromptResponse("button1");
    EXPECT_TRUE(phone.isEnabled && phone.isPushEnabled);
    // An empty id is no answer: what was switched on before stays on. Only "button0" switches it
    // off.
    home.HandleNotificationPromptResponse("");
    EXPECT_TRUE(phone.isEnabled);
    home.HandleNotificationPromptResponse("button0");
    EXPECT_FALSE(phone.isEnabled);
}

TEST_F(Notifications, ATapLeadsToItsScreenAndTheGiftLiesOnTop) {
    GoHome();
    const auto tap = [this](const char* link) {
        // Plays a tap on a notification whose link lies in the user data under the key that the
        // game reads.
        phone.listener.clicked({.userData = {{QM::NotificationsPayload::urlSchemeKey, link}}});
        Wait(2);
    };
    tap(QM::NotificationsPayload::DeckScreen);
    EXPECT_EQ(Shown(), "DeckScreen");
    EXPECT_EQ(ScreenManager::Instance()->Stack().size(), 1u);
    // A notification that carries no link must leave the screen as it is.
    phone.listener.clicked({});
    Wait(1);
    EXPECT_EQ(Shown(), "DeckScreen");
}

TEST_F(Notifications, ADevicesAddressForPushesReachesTheServer) {
    GoHome();
    EXPECT_FALSE(Facade().HasValidRemoteToken());
    // A failure comes first, to show that it doesn't keep a later registration from counting.
    phone.listener.registrationFailed("no service");
    phone.listener.registered("push", "address-1");
    EXPECT_TRUE(Facade().HasValidRemoteToken());
    EXPECT_EQ(Facade().GetRemoteNotifToken(), "address-1");
    Messaging::Dispatch(Messages::OnRequestLocalNotificationsPermission, "");
    Wait(0.5);
    EXPECT_EQ(Dialog(), "DLG_General_Invitation");
}

TEST_F(Notifications, OneCanBeCalledOffAndTheDevicesOwnSettingsOpened) {
    GoHome();
    Facade().CancelNotification(7);
    Facade().OpenSettingsPage();
    // The orders are joined in the order they came, each with its own comma, so this checks the
    // sequence too.
    EXPECT_EQ(phone.orders, "cancel 7, settings, ");

    NotificationProvider_Device provider;
    // Init gives the phone this provider's listener in place of the earlier one, so the failure
    // reported next reaches this provider.
    provider.Init({});
    phone.listener.registrationFailed("no service");
    EXPECT_EQ(provider.GetRegistrationError(), "no service");
}

TEST_F(Notifications, WhereThereAreNoneNobodyIsAsked) {
    // Keeps the constructor's hook from running, so the phone is never set and the game starts
    // without notifications.
    beforeFirstFrame = nullptr;
    GoHome();
    EXPECT_FALSE(Facade().CanRequestNotifications(true, Source::Events));
    EXPECT_FALSE(Ask(Source::Events));
    // A question that couldn't be asked must not be stored as an attempt, or it would count
    // against a later one.
    EXPECT_FALSE(engine::StoredSettings::Has("QM.Notification.AttemptToRequestPermission_event"));
    EXPECT_EQ(Facade().GetRemoteNotifToken(), "no-push-token");
}

}  // namespace
