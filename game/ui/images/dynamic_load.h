#pragma once

#include <string>

#include "engine/objects/component.h"

// Gives the image or raw image beside it a picture from the resources while it is enabled, and takes it away again.
class UIDynamicLoad : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIDynamicLoad>& type);

    void OnEnabled() override;  // another picture that is shown stays
    void OnDisabled() override;

private:
    bool m_unload = true;  // gives back the pixels of its own picture when another one stays
    std::string m_resourcePath;
};
