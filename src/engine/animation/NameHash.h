// Hashes the name of a parameter, a state or the like. Never returns 0 or -1.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

int32_t HashName(std::string_view a_name);

// A function parameter that accepts either a name or its hash.
struct NameHash {
  NameHash(int32_t a_hash) : value(a_hash) {}
  NameHash(std::string_view a_name) : value(HashName(a_name)) {}
  NameHash(const std::string& a_name) : value(HashName(a_name)) {}
  NameHash(const char* a_name) : value(HashName(a_name)) {}

  int32_t value;
};

}  // namespace qorv
