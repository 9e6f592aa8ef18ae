#pragma once

#include <optional>
#include <span>

#include "game/tutorial/model/data/tutorial_data.h"

// One row of a table that says what the texts of a kind mean, and the search in it.
template <class Kind>
struct KindLabels {
    Kind kind;
    TutorialData_QM::Labels labels;
};
template <class Kind>
std::optional<TutorialData_QM::Labels> FindLabels(std::span<const KindLabels<Kind>> table, int kind) {
    for (const KindLabels<Kind>& row : table) {
        if (static_cast<int>(row.kind) == kind) return row.labels;
    }
    return std::nullopt;
}
