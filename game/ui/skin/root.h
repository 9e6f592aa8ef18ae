#pragma once

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/core/text/languages.h"

// Marks the template "ui/root": the interface's cameras and event system. It is made before any canvas, and kept for
// the whole run. When the language changes, it gives all labels their new font and the texts of their ids.
class UIRoot : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIRoot>& type);
    static void MakeIfMissing();  // for whoever starts without a scene that holds it

    void OnCreated() override;

private:
    void FollowLanguage();

    QM::Language m_language{};  // in which the labels are
};
