#pragma once

#include "engine/objects/component.h"

namespace QM {

template <class T = void>
class Provider;

// What all providers share: a service that works once a frame while it wants to run.
template <>
class Provider<void> : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Provider>& type);

    // Makes one object of each provider class, below "[Providers]". Run before the first scene is loaded:
    // engine::Scenes::BeforeFirstScene(&QM::Provider<>::OnGameLoaded).
    static void OnGameLoaded();

    // A class that is not to be made by OnGameLoaded answers false; that holds for its subclasses, too.
    virtual bool AutoInstantiate() const { return true; }

    virtual bool ShouldRun() const = 0;
    virtual void BeginPerformOperation() = 0;  // in the first frame of a run, before PerformOperation
    virtual void PerformOperation() = 0;       // in every frame of a run
    virtual void EndPerformOperation() = 0;    // in the first frame after a run

    void OnUpdate() final;

private:
    bool m_runningLastFrame = false;
};

// Base of a provider class T: reaches its one instance.
//
//     class QuestsProvider : public Provider<QuestsProvider> { ... };
template <class T>
class Provider : public Provider<> {
public:
    static void Describe(engine::TypeBuilder<Provider>& type) { type.template Class<Provider<>>("QM.Provider.Of"); }

    static engine::Ref<T> Instance() { return s_Instance; }  // never makes one
    static bool HasInstance() { return static_cast<bool>(s_Instance); }

    // Overrides of these two call them.
    void OnCreated() override { s_Instance = static_cast<T*>(this); }
    void OnDestroyed() override { s_Instance = nullptr; }

private:
    static inline engine::Ref<T> s_Instance;
};

// Marks the root object of all providers.
class ProviderRoot : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ProviderRoot>& type);
};

}  // namespace QM
