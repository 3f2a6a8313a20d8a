#include "platform/main_thread.h"

#include <atomic>
#include <thread>

namespace Platform {
namespace {

std::atomic<std::thread::id> mainThread = std::this_thread::get_id();

}  // namespace

void BecomeMainThread() {
  mainThread = std::this_thread::get_id();
}

bool IsMainThread() {
  return mainThread == std::this_thread::get_id();
}

}  // namespace Platform
