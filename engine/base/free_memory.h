#pragma once

namespace engine {

// From here on a large block goes back to the system when it is freed. Otherwise each thread that has played a score
// keeps the room for it for good: some hundred megabytes after a few matches.
void GiveBackLargeBlocks();

// What has been freed between the blocks in use. Takes some milliseconds.
void GiveBackFreeMemory();

}  // namespace engine
