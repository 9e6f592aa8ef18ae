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
    std::string m_resourcePath;
};
