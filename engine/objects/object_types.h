#pragma once

namespace engine {

void RegisterObjectTypes();

}  // namespace engine
