/*
 * Declares the one call that registers the battle view types.
 */
#pragma once

void RegisterViewsTypes();
