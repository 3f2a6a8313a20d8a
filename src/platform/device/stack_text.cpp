#include "platform/device/stack_text.h"

#include <backtrace.h>
#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Platform {
namespace {

void IgnoreError(void*, const char*, int) {}

int AddLine(void* data, uintptr_t, const char* file, int line, const char* function) {
  if (!function) return 0;
  std::string& text = *static_cast<std::string*>(data);
  text += Demangle(function);
  if (file) text.append(" (at ").append(file).append(":").append(std::to_string(line)).append(")");
  text += '\n';
  return 0;
}

}  // namespace

std::string Demangle(const char* name) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> text(
      abi::__cxa_demangle(name, nullptr, nullptr, &status), &std::free);
  return status == 0 ? text.get() : name;
}

std::string StackText(int skip) {
  static backtrace_state* const state = backtrace_create_state(nullptr, 1, IgnoreError, nullptr);
  std::string text;
  backtrace_full(state, skip + 1, AddLine, IgnoreError, &text);
  return text;
}

}  // namespace Platform
