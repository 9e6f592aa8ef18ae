#include "engine/base/free_memory.h"

#include <malloc.h>

namespace engine {

void GiveBackLargeBlocks() {
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 4 << 20);  // more than a frame takes and frees
}

void GiveBackFreeMemory() {
    malloc_trim(0);
}

}  // namespace engine
