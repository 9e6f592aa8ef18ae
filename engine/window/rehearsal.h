#pragma once

namespace engine {

class SceneObject;

// Makes ready what the loaded scenes and templates could come to show, hidden or not: programs, pictures and glyphs.
// For a moment in which nobody minds a long frame; what is ready already costs little. Does nothing without a window.
void RehearseDrawing();
// Only what this object and those below it could show.
void RehearseDrawing(const SceneObject& root);

}  // namespace engine
