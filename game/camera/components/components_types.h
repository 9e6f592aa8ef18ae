/*
 * Declares the call that registers the camera code's component types.
 */
#pragma once

void RegisterCameraComponentTypes();
