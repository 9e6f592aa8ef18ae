#pragma once

// Names the classes of this folder.
void RegisterProgressionUITypes();
void InstallTierLadder();  // hands it to those who lie below its screen
