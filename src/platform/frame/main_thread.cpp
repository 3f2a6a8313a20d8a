#include "platform/frame/main_thread.h"

#include <thread>

namespace Platform {
namespace {

const std::thread::id mainThread = std::this_thread::get_id();

}  // namespace

bool IsMainThread() {
  return mainThread == std::this_thread::get_id();
}

}  // namespace Platform
