#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/core/services/singleton.h"

// Backends between which a developer can switch: see GameServerBackend::SwitchServer.
class Servers : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<Servers>& type);
    static Servers* Instance() { return nullptr; }  // no build for players carries a list

    struct ServerData {
        static void Describe(engine::TypeBuilder<ServerData>& type);
        std::string name;
        std::string apiKey;
        std::string apiSecret;
    };

    const ServerData* GetDataForServer(int idx) const;  // none outside the list
    int GetIndexOfServerByName(const std::string& name) const { return IndexOf(&ServerData::name, name); }  // or -1
    int GetIndexOfServerByApiKey(const std::string& apiKey) const { return IndexOf(&ServerData::apiKey, apiKey); }

    std::vector<ServerData> ServerList;

private:
    int IndexOf(std::string ServerData::*field, const std::string& value) const;
};

// In the first scene: names the prefix of the keys under which this build keeps its secrets.
class BackEndInstantiate : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<BackEndInstantiate>& type);
    void OnStarted() override;

private:
    std::string m_buildName;
};

class GameServerManager : public QM::Singleton<GameServerManager> {
public:
    static void Describe(engine::TypeBuilder<GameServerManager>& type);
};
