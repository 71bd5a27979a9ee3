#include "driver/game/Trace.h"

#include <unistd.h>

#include <array>
#include <mutex>

namespace qorv {

namespace {

constexpr size_t c_kept = 40;
std::array<std::string, c_kept>& s_last =
    *new std::array<std::string, c_kept>;  // never destroyed, because it is printed at the very end
size_t s_count = 0;
std::FILE* s_file = nullptr;
std::mutex s_lock;  // errors are logged from any thread

}  // namespace

void Trace::Open(const std::string& a_file) {
  s_file = std::fopen(a_file.c_str(), "a");
}

void Trace::Write(const std::string& a_line) {
  const std::lock_guard lock(s_lock);
  s_last[s_count++ % c_kept] = a_line;
  if (!s_file) return;
  std::fprintf(s_file, "%s\n", a_line.c_str());
  std::fflush(s_file);
}

void Trace::PrintLast() {
  const auto print = [](const char* a_text, size_t a_size) {
    if (::write(STDERR_FILENO, a_text, a_size) < 0) return;
  };
  print("--- last actions ---\n", 21);
  for (size_t i = s_count > c_kept ? s_count - c_kept : 0; i < s_count; ++i) {
    const std::string& line = s_last[i % c_kept];
    print(line.data(), line.size());
    print("\n", 1);
  }
}

}  // namespace qorv
