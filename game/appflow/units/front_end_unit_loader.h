#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/appflow/units/container_load.h"
#include "game/audio/mix/audio_controller_loader.h"
#include "game/core/services/singleton.h"
#include "game/player/catalogue/unit_container_front_end.h"

// Loads what the front end shows of a unit, once for all who show it, and unloads it after the last.
class FrontEndUnitLoader : public QM::Singleton<FrontEndUnitLoader> {
public:
    static void Describe(engine::TypeBuilder<FrontEndUnitLoader>& type);

    class FrontEndUnitAssetReference;

    class FrontEndUnitAsset {
    public:
        enum class State { NotLoaded, Loading, Loaded, BundleNotPresent };
        FrontEndUnitAsset(const std::string& unitId, const std::string& bundleName);

        const std::string& UnitId() const { return m_unitId; }
        State GetState() const { return m_state; }
        bool IsLoaded() const { return m_state == State::Loaded; }
        int RefCount() const { return static_cast<int>(m_references.size()); }
        UnitContainerFrontEnd* FrontEndUnitContainer() const {
            return dynamic_cast<UnitContainerFrontEnd*>(m_load.Asset());
        }

        engine::Event<> OnAudioControllerLoaded;

    private:
        friend class FrontEndUnitLoader;
        bool Process();  // false: it leaves the list
        void Load();
        void AwaitContainerAndSound();
        void Unload();

        std::string m_unitId;
        std::string m_bundleName;
        State m_state = State::NotLoaded;
        ContainerLoad m_load;
        AudioControllerLoaderPtr m_audioLoader;
        std::vector<FrontEndUnitAssetReference*> m_references;
    };

    // One user's hold, until it is released or ends.
    class FrontEndUnitAssetReference {
    public:
        explicit FrontEndUnitAssetReference(std::shared_ptr<FrontEndUnitAsset> unit);
        FrontEndUnitAssetReference(const FrontEndUnitAssetReference&) = delete;
        ~FrontEndUnitAssetReference() { Release(); }

        FrontEndUnitAsset& UnitAsset() const { return *m_unit; }
        bool IsActive() const;
        void Release();

    private:
        std::shared_ptr<FrontEndUnitAsset> m_unit;
    };

    // None for a unit without a front-end bundle. Loading begins with the next update.
    std::unique_ptr<FrontEndUnitAssetReference> Request(const std::string& unitId);
    static void ReleaseReference(FrontEndUnitAssetReference& reference) { reference.Release(); }
    void UnloadAll();
    const std::vector<std::shared_ptr<FrontEndUnitAsset>>& Units() const { return m_units; }

    void OnCreated() override { OnAwake(this); }
    void OnUpdate() override;

private:
    std::vector<std::shared_ptr<FrontEndUnitAsset>> m_units;
};
