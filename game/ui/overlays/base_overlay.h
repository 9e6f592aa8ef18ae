#pragma once

#include "game/ui/screens/base_ui.h"

// A layer over the screens that ask for it by its class name. It deactivates itself once it has tweened out.
class BaseOverlay : public BaseUI {
public:
    static void Describe(engine::TypeBuilder<BaseOverlay>& type);

    void TweenIn(std::string_view tweenerGroupId, bool immediate) override;
    void TweenOut(std::string_view tweenerGroupId, bool immediate) override;

    void OnUpdate() override;  // an override calls it first

private:
    bool m_tweeningOut = false;
};
