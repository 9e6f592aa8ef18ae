#pragma once

// What a notification carries beside its texts, and where a tap on it can lead.
namespace QM::NotificationsPayload {

// --- Keys
inline constexpr const char* urlSchemeKey = "url_scheme";  // the link that it opens
inline constexpr const char* notificationType = "notification_type";
inline constexpr const char* additionalInfo = "additional_info";
inline constexpr const char* source = "source";

inline constexpr const char* source_local = "source_local";
inline constexpr const char* source_push = "source_push";

// --- Links
inline constexpr const char* CometScreenLink = "corvane://goto/CometScreen";
inline constexpr const char* HomeScreenLink = "corvane://goto/HomeScreen";
inline constexpr const char* StoreScreenLink = "corvane://goto/StoreScreen";
inline constexpr const char* QuestsScreen = "corvane://goto/QuestsScreen";
inline constexpr const char* DeckScreen = "corvane://goto/DeckScreen";
inline constexpr const char* EventsScreen = "corvane://goto/EventsScreen";
inline constexpr const char* SocialScreen = "corvane://goto/SocialScreen";
inline constexpr const char* DailyLoginRewardsScreen = "corvane://goto/DailyLoginRewardsScreen";  // opens on top

}  // namespace QM::NotificationsPayload
