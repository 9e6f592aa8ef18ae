#pragma once

#include <span>
#include <string>
#include <string_view>

#include "game/core/data/data_value.h"

// QM::Format for what a label shows. A translation with a broken placeholder must not take a screen down: it is logged
// once and shown as it stands.
std::string FormatLabelWith(std::string_view format, std::span<const QM::DataValue> arguments);

template <class... Arguments>
std::string FormatLabel(std::string_view format, const Arguments&... arguments) {
    const QM::DataValue values[] = {QM::DataValue(arguments)..., QM::DataValue()};
    return FormatLabelWith(format, {values, sizeof...(arguments)});
}
