#include "game/match/surroundings/unit_loader.h"

#include "engine/base/reset.h"
#include "game/match/offline/local_unit_loader.h"

namespace {

std::unique_ptr<UnitLoader> MakeLocal() {
    return std::make_unique<LocalUnitLoader>();
}

UnitLoader::Factory s_factory = &MakeLocal;

}  // namespace

std::unique_ptr<UnitLoader> UnitLoader::Create() {
    return s_factory();
}

void UnitLoader::SetFactory(Factory factory) {
    [[maybe_unused]] static const bool forgottenOnReset = (engine::OnReset([] { s_factory = &MakeLocal; }), true);
    s_factory = factory;
}
