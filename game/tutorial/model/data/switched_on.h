#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/component.h"
#include "engine/time/routine.h"

// What a set of lessons has switched on: locks, highlights, a stopped opponent, frozen time, routines. It all ends with
// the set, however that ends; a step may end one of them before.
//
//     PointerInputModule_QM::RestrictInputToTag(tag);
//     step.ContainingSet().WhatIsOn().Add("tags", &PointerInputModule_QM::ClearTagInputRestrictions);
class SwitchedOn {
public:
    // One that is on already stays, and is taken back in the new way.
    void Add(std::string name, std::function<void()> takeBack);
    void Add(std::string name, engine::RoutineHandle routine);
    void Run(std::string name, engine::Component& runner, engine::Routine routine);

    bool TakeBack(std::string_view name);  // false when it isn't on
    void TakeAllBack();                    // the last first

    std::vector<std::string> Names() const;

private:
    struct Entry {
        std::string name;
        std::function<void()> takeBack;
    };
    std::vector<Entry> m_entries;
};
