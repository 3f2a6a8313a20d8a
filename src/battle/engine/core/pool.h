#pragma once

#include <cstddef>
#include <new>
#include <vector>

// Allocates small blocks of memory and reuses them, because a battle creates and destroys thousands
// of records and items. Each thread keeps the blocks that it has freed in one list for each size.
namespace Brannick::Core::Battle::Pool {

inline constexpr std::size_t kStep = 16;
// The number of block sizes: from 0 to 2048 bytes, in steps of kStep.
inline constexpr std::size_t kSizeCount = 129;
#ifdef __SANITIZE_ADDRESS__
inline constexpr bool kReuse = false;  // so that the sanitizer finds uses of freed objects
#else
inline constexpr bool kReuse = true;
#endif

struct FreeBlock {
  FreeBlock* next;
};
inline constinit thread_local FreeBlock* freeBlocks[kSizeCount] = {};

void* AllocateNew(std::size_t index);

inline void* Allocate(std::size_t size) {
  const std::size_t index = (size + kStep - 1) / kStep;
  if (!kReuse || index >= kSizeCount) return ::operator new(size);
  FreeBlock* const block = freeBlocks[index];
  if (!block) return AllocateNew(index);
  freeBlocks[index] = block->next;
  return block;
}

inline void Free(void* memory, std::size_t size) noexcept {
  const std::size_t index = (size + kStep - 1) / kStep;
  if (!kReuse || index >= kSizeCount) return ::operator delete(memory);
  freeBlocks[index] = new (memory) FreeBlock{freeBlocks[index]};
}

template <typename T>
struct Allocator {
  using value_type = T;

  Allocator() = default;
  template <typename Other>
  Allocator(const Allocator<Other>&) {}

  T* allocate(std::size_t count) { return static_cast<T*>(Allocate(count * sizeof(T))); }
  void deallocate(T* memory, std::size_t count) noexcept { Free(memory, count * sizeof(T)); }
  friend bool operator==(const Allocator&, const Allocator&) { return true; }
};

}  // namespace Brannick::Core::Battle::Pool

namespace Brannick::Core::Battle {

// The list type of all battle code: a vector that uses the pool.
template <typename T>
using List = std::vector<T, Pool::Allocator<T>>;

}  // namespace Brannick::Core::Battle
