#pragma once

// Names the classes of this folder.
void RegisterPresenceTypes();
