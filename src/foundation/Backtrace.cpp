#include "foundation/Backtrace.h"

#include <dlfcn.h>
#include <errno.h>
#include <fmt/format.h>
#include <link.h>
#include <unwind.h>

#include <algorithm>
#include <string_view>
#include <utility>

namespace qorv {

Backtrace::Backtrace(size_t a_most) noexcept {
  struct Recording {
    Backtrace& self;
    size_t most;
    bool hasBegun = false;
  } recording{*this, std::min(a_most, m_calls.size())};
  const auto add = [](_Unwind_Context* a_context, void* a_recording) {
    auto& [self, most, hasBegun] = *static_cast<Recording*>(a_recording);
    if (!std::exchange(hasBegun, true)) return _URC_NO_REASON;  // omits this constructor
    // A call returns to the next instruction, which may belong to another line or function. Only the address at which a
    // signal interrupted a function is exact.
    int isExact = 0;
    const uintptr_t address = _Unwind_GetIPInfo(a_context, &isExact);
    if (address == 0 || self.m_count == most) return _URC_END_OF_STACK;
    self.m_calls[self.m_count++] = isExact ? address : address - 1;
    return _URC_NO_REASON;
  };
  _Unwind_Backtrace(add, &recording);
}

size_t Backtrace::Write(std::span<char> a_text) const noexcept {
  char* end = a_text.data();
  const link_map* module = nullptr;
  for (const uintptr_t call : std::span(m_calls).first(m_count)) {
    // Unlike dladdr, takes no lock.
    dl_find_object found{};
    if (_dl_find_object(reinterpret_cast<void*>(call), &found) != 0) continue;
    std::string_view name;
    if (std::exchange(module, found.dlfo_link_map) != found.dlfo_link_map) {
      name = module->l_name;
      name = name.empty() ? program_invocation_short_name : name.substr(name.rfind('/') + 1);
    }
    const char* space = end == a_text.data() ? "" : " ";
    const size_t left = a_text.size() - static_cast<size_t>(end - a_text.data());
    end = fmt::format_to_n(end, left, "{}{}{}{:#x}", space, name, name.empty() ? "" : " ", call - module->l_addr).out;
  }
  return static_cast<size_t>(end - a_text.data());
}

std::string Backtrace::ToText() const {
  std::string text(1000, '\0');
  text.resize(Write(text));
  return text;
}

}  // namespace qorv
