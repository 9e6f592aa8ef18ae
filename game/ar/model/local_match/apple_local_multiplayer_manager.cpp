/*
 * Carries the talk between two nearby devices that want to play at one table. The host listens as
 * a server and also has a client of its own, whose messages the server passes on to the guest.
 * Once a place is saved and a guest is connected, a routine announces the map and sends it in
 * packets, each waiting for the guest's answer to the one before. The guest gathers the packets,
 * stores the place and takes over the host's matchmaking id. Each side also tells the other when
 * it has matched the place, which ARLocalMultiplayerManager needs for the launch.
 */
#include "game/ar/model/local_match/apple_local_multiplayer_manager.h"

#include <utility>

#include "engine/device/device.h"
#include "game/ar/model/ar_mode_manager.h"
#include "game/ar/model/local_match/ar_local_multiplayer_manager.h"
#include "game/ar/model/local_match/world_map_manager.h"

void AppleLocalMultiplayerManager::Describe(engine::TypeBuilder<AppleLocalMultiplayerManager>& type) {
    type.Class<engine::Component>("AppleLocalMultiplayerManager");
    ENGINE_FIELDS(m_transferSlider, OnHostConnected, OnClientConnected, OnDisconnected, OnPeerDiscoveryCancelled,
                  OnDataSendStart, OnDataSendFinish, OnDataDownloadStart, OnDataDownloadFinish, m_packetSize);
    type.Operation("OnStartServerButton", &AppleLocalMultiplayerManager::OnStartServerButton);
    type.Operation("OnConnectToServerButton", &AppleLocalMultiplayerManager::OnConnectToServerButton);
    type.Operation("OnDisconnectButton", &AppleLocalMultiplayerManager::OnDisconnectButton);
    type.Operation("OnPeerDiscoveryCancel", &AppleLocalMultiplayerManager::OnPeerDiscoveryCancel);
    type.Operation("OnPlaceSaved", &AppleLocalMultiplayerManager::OnPlaceSaved);
}

// --- Its life

void AppleLocalMultiplayerManager::OnEnabled() {
    Devices& devices = Devices::Get();
    m_serverStarted = devices.OnServerStarted.Add([this] { OnServerStarted(); });
    m_clientStarted = devices.OnClientStarted.Add([this] { OnClientStarted(); });
    // A guest may get ready after the place was saved, so this tries to send as OnPlaceSaved does;
    // whichever comes last starts the map.
    m_clientReady = devices.OnClientReady.Add([this](Devices::Connection) { SendMapIfWanted(); });
    m_peerLost = devices.OnPeerLost.Add([this] { OnPeerLost(); });
    // Without that manager the device events still work, but matches of the place are neither
    // heard here nor told to the other device.
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    m_senderMatched = local->OnSenderWorldMapMatched.Add([this] { OnMapSenderEnvironmentMatched(); });
    m_recieverMatched = local->OnRecieverWorldMapMatched.Add([this] { OnMapRecieverEnvironmentMatched(); });
}

namespace {

// Puts handlers that do nothing in place of the earlier ones. The pointer to a member lets the
// same loop serve the client's handlers and the server's.
void IgnoreAll(void (services::NearbyDevices::*handle)(std::int16_t, services::NearbyDevices::Handler)) {
    for (const std::int16_t type : {MapMessageType::SenderStatus, MapMessageType::RecieverStatus,
                                    MapMessageType::MapPacket, MapMessageType::MapData})
        (services::NearbyDevices::Get().*handle)(type, [](services::NearbyDevices::Connection, const std::string&) {});
}

}  // namespace

// The devices go on talking to nobody: their handlers belong to this component.
void AppleLocalMultiplayerManager::OnDisabled() {
    Devices& devices = Devices::Get();
    devices.OnServerStarted.Remove(m_serverStarted);
    devices.OnClientStarted.Remove(m_clientStarted);
    devices.OnClientReady.Remove(m_clientReady);
    devices.OnPeerLost.Remove(m_peerLost);
    IgnoreAll(&Devices::HandleAtClient);
    IgnoreAll(&Devices::HandleAtServer);
    const auto local = ARLocalMultiplayerManager::Instance();
    if (!local) return;
    local->OnSenderWorldMapMatched.Remove(m_senderMatched);
    local->OnRecieverWorldMapMatched.Remove(m_recieverMatched);
}

bool AppleLocalMultiplayerManager::IsHost() const {
    return ARView::IsHost();
}

void AppleLocalMultiplayerManager::ShowProgress(float progress) const {
    if (m_transferSlider) m_transferSlider->ShowValue(progress);
}

// --- Its controls

void AppleLocalMultiplayerManager::OnStartServerButton() {
    // Set before hosting begins, because OnClientStarted chooses its handlers by this flag and
    // SendMapIfWanted sends only for a host.
    ARView::Instance().isHost = true;
    Devices::Get().Host(CreateSimpleDiscoveryInfo());
}

void AppleLocalMultiplayerManager::OnConnectToServerButton() {
    ARView::Instance().isHost = false;
    if (ARController* const controller = ARModeManager::Controller()) controller->WarmUpArSystems();
    Devices::Get().Connect();
}

void AppleLocalMultiplayerManager::OnDisconnectButton() {
    StopRoutine(m_sending);
    // The next guest gets no map until the place is saved again.
    m_isPlaceSaved = false;
    Devices::Get().Disconnect();
    OnDisconnected.Raise();
}

void AppleLocalMultiplayerManager::OnPeerDiscoveryCancel() {
    Devices::Get().Disconnect();
    OnPeerDiscoveryCancelled.Raise();
}

void AppleLocalMultiplayerManager::OnPlaceSaved() {
    m_isPlaceSaved = true;
    SendMapIfWanted();
}

namespace {

std::string NameOf(engine::DeviceLanguage language) {
    using enum engine::DeviceLanguage;
    // Built once, at the first call. A language that isn't in the table is told as "Unknown".
    static const std::map<engine::DeviceLanguage, std::string> names{{English, "English"},
                                                                     {French, "French"},
                                                                     {Italian, "Italian"},
                                                                     {German, "German"},
                                                                     {Spanish, "Spanish"},
                                                                     {Chinese, "Chinese"},
                                                                     {Portuguese, "Portuguese"},
                                                                     {Polish, "Polish"},
                                                                     {Russian, "Russian"},
                                                                     {Japanese, "Japanese"},
                                                                     {Korean, "Korean"},
                                                                     {Turkish, "Turkish"},
                                                                     {ChineseSimplified, "ChineseSimplified"},
                                                                     {ChineseTraditional, "ChineseTraditional"}};
    const auto found = names.find(language);
    return found != names.end() ? found->second : "Unknown";
}

}  // namespace

std::map<std::string, std::string> AppleLocalMultiplayerManager::CreateSimpleDiscoveryInfo() {
    const engine::Device& device = engine::Device::Current();
    return {{"deviceName", device.name},
            {"platform", device.platform},
            {"deviceModel", device.model},
            {"operatingSystem", device.operatingSystem},
            {"systemLanguage", NameOf(device.language)}};
}

// The dialog begins anew: nobody shall find a host who hasn't said again that he is one.
void AppleLocalMultiplayerManager::OnPeerLost() {
    Devices::Get().Disconnect();
    StopRoutine(m_sending);
    m_isPlaceSaved = false;
    // A half-received map is dropped. Packets that still come in are then ignored by OnMapPacket
    // until a new MapData message makes room again.
    m_dataToRecieve.reset();
    m_recievedMapInfo.reset();
    if (const auto local = ARLocalMultiplayerManager::Instance()) local->OnPeerLost();
    OnDisconnected.Raise();
}

// --- Who listens to what. The host's server hands on what its own client says.

void AppleLocalMultiplayerManager::OnServerStarted() {
    ShowProgress(0);
    // These three kinds come from the host's own client and go on to the guest. RecieverStatus is
    // left out because the host itself is its goal, and it ends in OnRecieverStatus.
    for (const std::int16_t type : {MapMessageType::SenderStatus, MapMessageType::MapPacket, MapMessageType::MapData}) {
        Devices::Get().HandleAtServer(type, [type](Devices::Connection from, const std::string& body) {
            RetransmitDataToAllClients(type, from, body);
        });
    }
    Devices::Get().HandleAtServer(MapMessageType::RecieverStatus,
                                  [this](Devices::Connection, const std::string& body) { OnRecieverStatus(body); });
}

void AppleLocalMultiplayerManager::OnClientStarted() {
    ShowProgress(0);
    if (IsHost()) return IgnoreAll(&Devices::HandleAtClient);  // those of a guest, who it may have been before
    // Wraps a method of this component as a client handler and leaves out the connection, which
    // the guest's steps don't need.
    const auto handle = [this](std::int16_t type, void (AppleLocalMultiplayerManager::*step)(const std::string&)) {
        Devices::Get().HandleAtClient(
            type, [this, step](Devices::Connection, const std::string& body) { (this->*step)(body); });
    };
    handle(MapMessageType::MapData, &AppleLocalMultiplayerManager::OnMapData);
    handle(MapMessageType::MapPacket, &AppleLocalMultiplayerManager::OnMapPacket);
    // Other states, and a body that gives no state, are passed over: only a synced host counts as
    // ready.
    Devices::Get().HandleAtClient(MapMessageType::SenderStatus, [](Devices::Connection, const std::string& body) {
        const auto local = ARLocalMultiplayerManager::Instance();
        if (local && StatusFrom(body) == ArSharedPlayState::SyncedEnvironment) local->OnRemoteSenderWorldMapMatched();
    });
    OnClientConnected.Raise();
}

void AppleLocalMultiplayerManager::RetransmitDataToAllClients(std::int16_t type, Devices::Connection from,
                                                              const std::string& body) {
    for (const Devices::Connection client : Devices::Get().Connections()) {
        // The sender is skipped, or the host's client would get its own packets back. With the
        // connections 1, the host's own, and 2, the guest, a packet from 1 goes to 2 alone.
        if (client != from) Devices::Get().SendTo(client, type, body);
    }
}

// --- Who has found the place

void AppleLocalMultiplayerManager::OnMapSenderEnvironmentMatched() {
    // The event can be raised on either device, but only the host may speak as the sender. The
    // method below does the same for the guest.
    if (IsHost()) Devices::Get().Send(MapMessageType::SenderStatus, ToMessage(ArSharedPlayState::SyncedEnvironment));
}

void AppleLocalMultiplayerManager::OnMapRecieverEnvironmentMatched() {
    if (!IsHost()) Devices::Get().Send(MapMessageType::RecieverStatus, ToMessage(ArSharedPlayState::SyncedEnvironment));
}

void AppleLocalMultiplayerManager::OnRecieverStatus(const std::string& body) {
    const std::optional<ArSharedPlayState> status = StatusFrom(body);
    // This opens the gate for the loop in SendMapDataRoutine, which closes it again with each
    // packet. A body without a readable state equals neither value and changes nothing.
    if (status == ArSharedPlayState::RecievedPacket) m_hostHasPermissionToSendNextMapPacket = true;
    const auto local = ARLocalMultiplayerManager::Instance();
    if (local && status == ArSharedPlayState::SyncedEnvironment) local->OnRemoteRecieverWorldMapMatched();
}

// --- The host sends: one packet at a time, each after the guest has the one before

void AppleLocalMultiplayerManager::SendMapIfWanted() {
    constexpr std::size_t c_ownAndGuest = 2;
    // The host's own client is one of the connections, so one means that it is still alone and two
    // that a guest has come. The IsDone check keeps a second routine from starting while a map is
    // on its way, as both would share m_dataToTransmit.
    if (IsHost() && m_isPlaceSaved && m_sending.IsDone() && Devices::Get().Connections().size() >= c_ownAndGuest)
        m_sending = StartRoutine(SendMapDataRoutine(0));
}

engine::Routine AppleLocalMultiplayerManager::SendMapDataRoutine(float delay) {
    OnHostConnected.Raise();
    co_await engine::Seconds{delay};
    OnDataSendStart.Raise();
    if (Devices::Get().IsClientActive()) {
        // The announcement has to go before the packets: CreateMapDataObject fills
        // m_dataToTransmit, which the loop reads, and the guest makes room for the bytes only when
        // it gets this message.
        Devices::Get().Send(MapMessageType::MapData, CreateMapDataObject().ToMessage());
        // The first packet needs no answer before it. Setting this anew also clears what an
        // earlier, broken-off sending left behind.
        m_hostHasPermissionToSendNextMapPacket = true;
        while (!m_dataToTransmit->IsSent()) {
            // Takes the permission and withdraws it in one step, so one answer lets out one
            // packet. In frames without an answer the loop only waits; OnPeerLost and
            // OnDisconnectButton end it by stopping the routine.
            if (std::exchange(m_hostHasPermissionToSendNextMapPacket, false)) {
                ShowProgress(m_dataToTransmit->Progress(m_packetSize));
                Devices::Get().Send(MapMessageType::MapPacket, m_dataToTransmit->TakePacket(m_packetSize).ToMessage());
            }
            co_await engine::NextFrame{};
        }
        // The progress in the loop is read before each packet is taken, so the full bar is set
        // here.
        ShowProgress(1);
    }
    // The place counts as sent. If this stayed true, the next client to get ready would start the
    // same sending again without a new OnPlaceSaved.
    m_isPlaceSaved = false;
    OnDataSendFinish.Raise();
}

// No device hands out what it knows of a room: zeros take its place.
MapDataMessage AppleLocalMultiplayerManager::CreateMapDataObject() {
    constexpr std::size_t c_mapBytes = 1'000'000;
    ARLocalMultiplayerManager& local = *ARLocalMultiplayerManager::Instance();
    m_dataToTransmit.emplace(TransmissionData::Compress(std::string(c_mapBytes, '\0')));
    // The length is that of the compressed bytes, not the 1,000,000 before, since those are what
    // the guest gathers. The id is made anew for each sending and stays with the local manager, so
    // that host and guest later search with the same one.
    return {.ArenaRotation = local.GetSavedWorldRotation(),
            .ArenaPosition = local.GetSavedWorldPivot(),
            .ArenaScale = local.GetSavedWorldScale(),
            .MatchMakingID = local.GenerateNewMatchMakingId(),
            .MapDataLength = static_cast<std::uint32_t>(m_dataToTransmit->data.size())};
}

// --- The guest receives

void AppleLocalMultiplayerManager::OnMapData(const std::string& body) {
    std::optional<MapDataMessage> message = MapDataMessage::From(body);
    // An unreadable announcement leaves a download that is already running as it was.
    if (!message) return;
    OnDataDownloadStart.Raise();
    // Room for the compressed bytes, which the packets fill piece by piece. A new announcement
    // replaces what an earlier one had gathered.
    m_dataToRecieve.emplace(std::string(message->MapDataLength, '\0'));
    // Moved last, because the length above is still read from the message.
    m_recievedMapInfo = std::move(message);
}

void AppleLocalMultiplayerManager::OnMapPacket(const std::string& body) {
    // Answered before the packet is looked at. The host waits for this, so it would stand still if
    // a packet that is dropped below went unanswered.
    Devices::Get().Send(MapMessageType::RecieverStatus, ToMessage(ArSharedPlayState::RecievedPacket));
    const std::optional<MapPacketMessage> packet = MapPacketMessage::From(body);
    if (!packet || !m_dataToRecieve || !m_dataToRecieve->Receive(*packet)) return;
    ShowProgress(m_dataToRecieve->Progress(m_packetSize));
    // Has to come before missingIndexList is read, as the end of the download is judged by that
    // list. The host doesn't put its packet size into the announcement, so the guest counts with
    // its own m_packetSize.
    m_dataToRecieve->ValidateRecievedIndexList(m_packetSize);
    if (m_dataToRecieve->missingIndexList.empty()) FinishDownload();
}

void AppleLocalMultiplayerManager::FinishDownload() {
    const std::optional<std::string> map = TransmissionData::Decompress(m_dataToRecieve->data);
    WorldMapManager* const store =
        ARModeManager::IsInstanceCreated() ? ARModeManager::Instance()->GetWorldMapManager() : nullptr;
    const auto local = ARLocalMultiplayerManager::Instance();
    // Without a readable map, a store and the local manager nothing is taken over: the stored
    // place and the id stay as they were, and OnDataDownloadFinish isn't raised.
    if (!map || !store || !local) return;
    store->LoadFromByteArrayAndSave(*map, m_recievedMapInfo->ArenaPosition, m_recievedMapInfo->ArenaRotation,
                                    m_recievedMapInfo->ArenaScale);
    // The guest joins the match by the host's id; an empty one would keep
    // LaunchLocalMultiplayerGame from starting.
    local->SetMatchMakingId(m_recievedMapInfo->MatchMakingID);
    OnDataDownloadFinish.Raise();
}
