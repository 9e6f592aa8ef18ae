#pragma once

// Names the classes of the cameras and of what they show.
void RegisterCameraTypes();
