#pragma once

namespace engine {

void RegisterSoundTypes();

}  // namespace engine
