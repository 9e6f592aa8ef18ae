#pragma once

// Names the classes of the computer opponent for content.
void RegisterAITypes();
