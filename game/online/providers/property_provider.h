/*
 * Holds the client's property set and gives typed, read-only access to its sections. Each section
 * getter hands a member pointer to Section, which does all the checking and answers with a null
 * pointer when there is nothing to point to. Callers must test that pointer, except with
 * GachaSettingsOrDefaults, which returns a value. Code that can't wait by polling
 * ArePropertiesLoaded can listen for OnReceivedGameServerProperties.
 */
#pragma once

#include <optional>

#include "engine/time/routine.h"
#include "game/core/services/provider.h"
#include "game/online/requests/properties/property_set.h"
#include "game/online/requests/request_tracker.h"

namespace Messages {
// Dispatched after the set is stored, so a listener may read the sections at once.
inline constexpr QM::Message<> OnReceivedGameServerProperties{"OnReceivedGameServerProperties"};
}

// Fetches the client's property set once a run, as soon as the player is signed in and compatible.
class PropertyProvider : public QM::Provider<PropertyProvider> {
public:
    static void Describe(engine::TypeBuilder<PropertyProvider>& type);

    // Once true it stays true for as long as the instance lives, because nothing resets
    // m_propertySet.
    static bool ArePropertiesLoaded() { return HasInstance() && Instance()->m_propertySet; }

    // None before the set has arrived, and for a section that it lacks.
    static const ::UnitUpgradeSettings* UnitUpgradeSettings() { return Section(&PropertySet::UnitUpgradeSettings); }
    // The leading :: is needed because, inside the class, the function of the same name hides the
    // global type.
    static const ::GachaSettings* GachaSettings() { return Section(&PropertySet::GachaSettings); }
    // Returns a copy, which stays usable after the provider is gone.
    static ::GachaSettings GachaSettingsOrDefaults() { return GachaSettings() ? *GachaSettings() : ::GachaSettings(); }
    static const ::CurrencyPopupContents* CurrencyPopupContents() {
        return Section(&PropertySet::CurrencyPopupContents);
    }
    static const ::PlayerLevels* PlayerLevels() { return Section(&PropertySet::PlayerLevels); }
    static const ::ProgressionSettings* ProgressionSettings() { return Section(&PropertySet::ProgressionSettings); }
    static const ::DisplayNameValidation* DisplayNameValidation() {
        return Section(&PropertySet::DisplayNameValidation);
    }
    static const ::GuildConfigInfo* GuildConfigInfo() { return Section(&PropertySet::GuildConfigInfo); }
    static const ::GuildRoles* GuildRoles() { return Section(&PropertySet::GuildRoles); }
    static const ::RiftdoorUnits* RiftdoorUnits() { return Section(&PropertySet::RiftdoorUnits); }
    static const ::WebData* WebData() { return Section(&PropertySet::WebData); }
    static const ::PrivateMatchmakingTimeout* PrivateMatchmakingTimeout() {
        return Section(&PropertySet::PrivateMatchmakingTimeout);
    }
    static const ::AdvertSettings* AdvertSettings() { return Section(&PropertySet::AdvertSettings); }
    static const ::VictoryChestSettings* VictoryChestSettings() { return Section(&PropertySet::VictoryChestSettings); }
    static const ::Store* Store() { return Section(&PropertySet::Store); }
    static const ::AchievementSettings* AchievementSettings() { return Section(&PropertySet::AchievementSettings); }
    static const ::PresenceTimeout* PresenceTimeout() { return Section(&PropertySet::PresenceTimeout); }
    static const ::KillSwitches* KillSwitches() { return Section(&PropertySet::KillSwitches); }
    static const ::PromoCodes* PromoCodes() { return Section(&PropertySet::PromoCodes); }
    static const ::DailyQuestRerollCost* DailyQuestRerollCost() { return Section(&PropertySet::DailyQuestRerollCost); }
    static const ::DailyLoginRewards* DailyLoginRewards() { return Section(&PropertySet::DailyLoginRewards); }
    static const ::CardDonationSettings* CardDonationSettings() { return Section(&PropertySet::CardDonationSettings); }

    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    // Nothing to do here: the routine does the waiting and sending, and the answer comes by
    // callback.
    void PerformOperation() override {}
    void EndPerformOperation() override {}

private:
    // The pointer leads into m_propertySet itself, so it must not be kept beyond the life of the
    // provider.
    template <class T>
    static const T* Section(std::optional<T> PropertySet::*member) {
        // Must come first, as the next line dereferences both the instance and the stored set.
        if (!ArePropertiesLoaded()) return nullptr;
        // Unary * binds tighter than .*, so the stored set is unwrapped before the member pointer
        // picks the section.
        const std::optional<T>& section = *Instance()->m_propertySet.*member;
        return section ? &*section : nullptr;
    }

    engine::Routine RequestProperties(float wait);
    void OnResponse(const services::BackendAnswer& answer);

    // Empty until the first readable answer, and not replaced afterwards.
    std::optional<PropertySet> m_propertySet;
};
