#include "game/match/surroundings/match_units.h"

namespace {

MatchUnits::Factory s_factory = nullptr;

}  // namespace

std::unique_ptr<MatchUnits> MatchUnits::Create() {
    if (!s_factory) throw engine::Error("nobody loads the units of a match");
    return s_factory();
}

void MatchUnits::SetFactory(Factory factory) {
    s_factory = factory;
}
