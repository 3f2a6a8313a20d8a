/*
 * Walks the stack of the calling thread with libbacktrace and turns it into text. StackText passes
 * its string as the data pointer through AddFrame to AddLine or AddName, which append to it.
 * Errors are ignored, so a frame without a known function simply leaves no line.
 */
#include "platform/device/stack_text.h"

#include <backtrace.h>
#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Platform {
namespace {

void IgnoreError(void*, const char*, int) {}

backtrace_state* State() {
  // One state serves all threads, which the 1 announces, because libbacktrace can't free a state.
  static backtrace_state* const state = backtrace_create_state(nullptr, 1, IgnoreError, nullptr);
  return state;
}

int AddLine(void* data, uintptr_t, const char* file, int line, const char* function) {
  if (!function) return 0;
  std::string& text = *static_cast<std::string*>(data);
  text += Demangle(function);
  if (file) text.append(" (at ").append(file).append(":").append(std::to_string(line)).append(")");
  text += '\n';
  return 0;
}

void AddName(void* data, uintptr_t address, const char* function, uintptr_t, uintptr_t) {
  AddLine(data, address, nullptr, 0, function);
}

// An installed program has no line numbers, only names.
int AddFrame(void* data, uintptr_t address) {
  const std::string& text = *static_cast<const std::string*>(data);
  const size_t size = text.size();
  backtrace_pcinfo(State(), address, AddLine, IgnoreError, data);
  // An unchanged size means that the debug information gave no function, so the symbol table is
  // tried.
  if (text.size() == size) backtrace_syminfo(State(), address, AddName, IgnoreError, data);
  return 0;
}

}  // namespace

std::string Demangle(const char* name) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> text(
      abi::__cxa_demangle(name, nullptr, nullptr, &status), &std::free);
  // A name that can't be demangled, such as "main", is returned unchanged.
  return status == 0 ? text.get() : name;
}

std::string StackText(int skip) {
  std::string text;
  backtrace_simple(State(), skip + 1, AddFrame, IgnoreError, &text);
  return text;
}

}  // namespace Platform
