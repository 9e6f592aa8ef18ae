#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/canvas/slider.h"
#include "engine/objects/component.h"
#include "game/ar/model/local_match/map_messages.h"
#include "game/ar/model/local_match/transmission_data.h"
#include "services/nearby_devices.h"

// Talks to the other device at the table: each tells when it has found the place, and the host sends where that is.
class AppleLocalMultiplayerManager : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AppleLocalMultiplayerManager>& type);

    // --- Its controls
    void OnStartServerButton();      // this device has the table, and hosts
    void OnConnectToServerButton();  // it joins
    void OnDisconnectButton();
    void OnPeerDiscoveryCancel();  // nobody has come yet
    void OnPlaceSaved();           // the host's: the map goes out as soon as a guest is there

    static std::map<std::string, std::string> CreateSimpleDiscoveryInfo();  // what this device tells of itself

    void OnEnabled() override;
    void OnDisabled() override;

private:
    using Devices = services::NearbyDevices;

    bool IsHost() const;
    void OnServerStarted();
    void OnClientStarted();
    void OnPeerLost();
    void OnMapSenderEnvironmentMatched();
    void OnMapRecieverEnvironmentMatched();
    void ShowProgress(float progress) const;

    // --- The host
    void SendMapIfWanted();
    engine::Routine SendMapDataRoutine(float delay);
    MapDataMessage CreateMapDataObject();
    static void RetransmitDataToAllClients(std::int16_t type, Devices::Connection from, const std::string& body);
    void OnRecieverStatus(const std::string& body);

    // --- The guest
    void OnMapData(const std::string& body);
    void OnMapPacket(const std::string& body);
    void FinishDownload();

    engine::Ref<engine::Slider> m_transferSlider;
    engine::Event<> OnHostConnected, OnClientConnected, OnDisconnected, OnPeerDiscoveryCancelled;
    engine::Event<> OnDataSendStart, OnDataSendFinish, OnDataDownloadStart, OnDataDownloadFinish;
    std::int32_t m_packetSize = 3000;

    std::optional<TransmissionData> m_dataToTransmit, m_dataToRecieve;
    std::optional<MapDataMessage> m_recievedMapInfo;
    bool m_hostHasPermissionToSendNextMapPacket = true;
    bool m_isPlaceSaved = false;
    engine::RoutineHandle m_sending;

    engine::Event<>::Token m_serverStarted{}, m_clientStarted{}, m_peerLost{}, m_senderMatched{}, m_recieverMatched{};
    engine::Event<Devices::Connection>::Token m_clientReady{};
};
