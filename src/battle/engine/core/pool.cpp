/*
 * Supplies new blocks when a thread's free list is empty, and releases the blocks in a thread's
 * lists when that thread ends.
 */
#include "battle/engine/core/pool.h"

namespace Brannick::Core::Battle::Pool {

namespace {

struct ReleaseAtThreadEnd {
  ~ReleaseAtThreadEnd() {
    for (FreeBlock*& first : freeBlocks) {
      while (first) {
        FreeBlock* const block = first;
        first = block->next;
        ::operator delete(block);
      }
    }
  }
};

}  // namespace

void* AllocateNew(std::size_t index) {
  static thread_local ReleaseAtThreadEnd release;
  // Requests of 17 to 32 bytes share index 2, so each of its blocks gets the full 32. Index 0
  // still needs room for a FreeBlock.
  return ::operator new(index == 0 ? kStep : index * kStep);
}

}  // namespace Brannick::Core::Battle::Pool
