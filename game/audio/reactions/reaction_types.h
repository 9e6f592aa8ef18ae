#pragma once

// With those of the sound below them.
void RegisterAudioReactionTypes();
