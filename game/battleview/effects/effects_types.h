/*
 * Declares the call that enters the effect components in the type registry.
 */
#pragma once

void RegisterEffectsTypes();
