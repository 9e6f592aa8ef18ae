#pragma once

// Names the classes of this folder, and of those below it, for content.
void RegisterBundleTypes();
