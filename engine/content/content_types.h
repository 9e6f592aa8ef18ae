#pragma once

namespace engine {

void RegisterContentTypes();

}  // namespace engine
