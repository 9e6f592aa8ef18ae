#pragma once

// Names the classes of the computer opponent, and those of all lower folders, for content and code that looks for them.
void RegisterAITypes();
