#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/reset.h"
#include "engine/objects/object_life.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"

// A component that writes down its notices ("child created") and does, once, what a test hung on them.
class Witness : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Witness>& type) {
        type.Class<engine::Component>("Witness");
        ENGINE_FIELDS(m_partner);
    }

    static inline std::vector<std::string> journal;
    static std::vector<std::string> TakeJournal() { return std::exchange(journal, {}); }

    // By notice and object name, so that it can be set before the component is there.
    static inline std::map<std::string, std::function<void(Witness&)>> reactions;

    engine::Ref<Witness> m_partner;  // stored
    int m_updates = 0;               // run-time

    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStarted() override { Note("started"); }
    void OnUpdate() override {
        ++m_updates;
        Note("update");
    }
    void OnLateUpdate() override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
    void OnParentChanged() override { Note("moved"); }
    void OnSceneLoaded(engine::Scene& scene) override { Note("loaded " + scene.Name()); }
    void OnSceneUnloaded(engine::Scene& scene) override { Note("unloaded " + scene.Name()); }

private:
    void Note(const std::string& notice) {
        const std::string line = Name() + " " + notice;
        journal.push_back(line);
        if (const auto reaction = reactions.extract(line)) reaction.mapped()(*this);
    }
};

// Each test begins in a process that has just started.
class ObjectsTest : public testing::Test {
protected:
    void TearDown() override {
        engine::ResetProcess();
        Witness::journal.clear();
        Witness::reactions.clear();
    }

    static Witness& NewWitness(const std::string& name, engine::SceneObject* parent = nullptr) {
        return engine::SceneObject::New(name, parent).AddComponent<Witness>();
    }

    static void RunFrame() { engine::Loop::RunFrame(0.02); }
};

using Journal = std::vector<std::string>;
