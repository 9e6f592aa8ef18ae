/*
 * Declares a label that steps in when another's font lacks characters, and one that shows the
 * release version. The first compares texts on late updates, the second is set once at its start.
 */
#pragma once

#include <optional>
#include <string>

#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/types/enum_table.h"
#include "engine/types/type_info.h"
#include "game/ui/text/ui_text.h"

// Shows in another label what the font of the one beside it can't draw.
class FallbackText : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FallbackText>& type);

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    engine::Ref<engine::TextLabel> m_fallbackText;
    engine::Ref<UIText> m_uiText;
    std::optional<std::string> m_lastText;
};

class VersionInfo : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<VersionInfo>& type);

    enum class VersionInfoType { All, Build, Version, Matchmaking, Server, UnitDefsVersion };
    // As a friend it is found by argument-dependent lookup from the nested enum, though this
    // header declares it nowhere else.
    friend const engine::EnumTable& EnumTableOf(VersionInfoType);

    void OnStarted() override;

private:
    engine::Ref<UIText> m_text;
    VersionInfoType m_displayType = VersionInfoType::All;
};
