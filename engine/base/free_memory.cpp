#include "engine/base/free_memory.h"

#include <malloc.h>

namespace engine {

void GiveBackLargeBlocks() {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // The driver takes and frees some 10 MB in each frame. What is given back, it would have to fetch anew.
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    mallopt(M_ARENA_MAX, 4);  // or each of fifty threads would keep as much
}

void GiveBackFreeMemory() {
    malloc_trim(0);
}

}  // namespace engine
