#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "game/core/settings/settings_asset.h"
#include "game/core/utilities/ranges.h"
#include "game/online/requests/request_disruption.h"

// A bad line between the game and its server, to see how the game bears it. What is chosen stays on the device.
class CloudDisruptor : public QM::SingletonSettingsAsset<CloudDisruptor> {
public:
    static void Describe(engine::TypeBuilder<CloudDisruptor>& type);

    struct DisruptionConfig {
        static void Describe(engine::TypeBuilder<DisruptionConfig>& type);
        bool Disrupts() const;

        bool LostOnWayOut = false;
        bool LostOnWayBack = false;
        QM::MinMaxRange SendDelay = {}, ReceiveDelay = {};  // seconds
    };
    struct SpecificRequestDisruption : DisruptionConfig {
        static void Describe(engine::TypeBuilder<SpecificRequestDisruption>& type);
        std::string RequestName = {};
    };
    enum class DisruptionPreset { Off, ModerateDelays, ExtremeDelays, LostOnWayOut, LostOnWayBack };
    enum class KnownRequest { Player_GetRovorodRewardProgress, DailyLoginRewards_GetRewardData };
    friend const engine::EnumTable& EnumTableOf(DisruptionPreset);
    friend const engine::EnumTable& EnumTableOf(KnownRequest);

    static DisruptionConfig ConfigOf(DisruptionPreset preset);
    void Choose(DisruptionPreset preset);  // for all requests; off: for each by itself, too
    void ChooseFor(const std::string& request, DisruptionPreset preset);
    const DisruptionConfig& ConfigFor(const std::string& request) const;
    bool IsOn() const;

    // What the device has stored; damaged settings count as none.
    void Load();
    void Save() const;

    DisruptionConfig GlobalDisruption;
    std::vector<SpecificRequestDisruption> SpecificRequestDisruptions;

private:
    static constexpr const char* c_prefsKey_global = "cloudDisPrefs_global";
    static constexpr const char* c_prefsKey_specific = "cloudDisPrefs_spec";

    bool m_hasWarnedOfPrefsLoad = false;
};

// Carries requests as the disruptor says. What is late holds back all behind it, each way: the game relies on the
// order.
class DisruptedLine : public RequestDisruption {
public:
    static void Begin();  // before the first request

    void Carry(const std::string& request, Send send, Answered answered) override;

private:
    struct Waiting {
        double due = 0;  // in real time
        std::function<void()> go;
    };
    static void Queue(std::deque<Waiting>& way, float delay, std::function<void()> go);
    static void Move(std::deque<Waiting>& way);
    void OnUpdate();

    bool m_isLoaded = false;
    std::deque<Waiting> m_out, m_back;
    std::deque<Waiting> m_lost;  // until they time out
};
