#pragma once

// Names the classes of the platform services, and those below.
void RegisterPlatformTypes();
