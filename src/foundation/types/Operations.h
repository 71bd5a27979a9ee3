// Functions with which TypeInfo handles values whose C++ type it does not know. Templates in TypeOf.h fill them in once
// per type.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class Object;

// Operations on a single value. copy, move, assign and destroy are null for trivially copyable types.
struct ValueOperations {
  uint32_t size = 0;
  uint32_t alignment = 1;
  void (*construct)(void*) = nullptr;
  void (*copy)(void* a_new, const void* a_from) = nullptr;
  void (*move)(void* a_new, void* a_from) = nullptr;
  void (*assign)(void* a_to, const void* a_from) = nullptr;
  void (*destroy)(void*) = nullptr;
  bool (*equal)(const void*, const void*) = nullptr;
  std::string (*toText)(const void*) = nullptr;
  bool (*fromText)(void* a_to, std::string_view a_text) = nullptr;
};

struct ListOperations {
  size_t (*count)(const void*) = nullptr;
  void* (*at)(void*, size_t) = nullptr;
  void* (*append)(void*) = nullptr;  // null for std::array, and if elements have no default constructor
  void (*clear)(void*) = nullptr;
};

struct MapOperations {
  size_t (*count)(const void*) = nullptr;
  void* (*at)(void*, const void* a_key) = nullptr;  // adds the entry if it is missing
  void (*clear)(void*) = nullptr;
  void (*each)(const void*, void* a_context,
               void (*)(void* a_context, const void* a_key, const void* a_value)) = nullptr;
};

struct OptionalOperations {
  void* (*get)(void*) = nullptr;  // null if the optional is empty
  void* (*emplace)(void*) = nullptr;
  void (*reset)(void*) = nullptr;
};

struct ReferenceOperations {
  Object* (*get)(const void*) = nullptr;  // also returns destroyed objects
  bool (*set)(void*, Object*) = nullptr;  // returns false if the object is of another class
};

}  // namespace qorv
