#pragma once

#include <string>

#include "engine/objects/component.h"

// A front end of one page: it takes the loading screen away, drives the search for an opponent, and leads into the
// match.
class PlainFrontEnd : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<PlainFrontEnd>& type);

    void OnStarted() override;
    void OnUpdate() override;

private:
    engine::Routine PlayMusic();
    void OnStartMatchmaking(const std::string& endPoint);
    void OnPrepareGameComplete();
    void Finish() { engine::Destroy(&sceneObject()); }
};
