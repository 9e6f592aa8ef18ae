#pragma once

#include <string>

#include "engine/canvas/sprite.h"

// The picture of a section of the store, from its bundle or that of the links; none where neither has one.
engine::Ref<engine::Sprite> SectionIcon(const std::string& sectionId, bool enabled);
