#pragma once

#include "engine/objects/component.h"

// Each removes its object as soon as it is made, in builds that must not have it.

class DestroyOnAwake : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DestroyOnAwake>& type) { type.Class<Component>("DestroyOnAwake"); }
    void OnCreated() override;
};

class DestroyIfNotDebugBuild : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DestroyIfNotDebugBuild>& type) {
        type.Class<Component>("DestroyIfNotDebugBuild");
    }
    void OnCreated() override;
};

class DestroyOnAwakeIfNotDebugBuild : public DestroyIfNotDebugBuild {
public:
    static void Describe(engine::TypeBuilder<DestroyOnAwakeIfNotDebugBuild>& type) {
        type.Class<DestroyIfNotDebugBuild>("DestroyOnAwakeIfNotDebugBuild");
    }
};

// Every build that is no debug build is made to be submitted.
class DestroyIfSubmissionBuild : public DestroyIfNotDebugBuild {
public:
    static void Describe(engine::TypeBuilder<DestroyIfSubmissionBuild>& type) {
        type.Class<DestroyIfNotDebugBuild>("DestroyIfSubmissionBuild");
    }
};
