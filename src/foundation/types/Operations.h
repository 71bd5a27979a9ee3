// How the registry handles stored values whose C++ type it does not know: filled in by templates once for each type.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

namespace qorv {

class Object;

// What can be done with the bytes of a stored value. A missing function means plain memory.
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
  void* (*append)(void*) = nullptr;  // none for an array
  void (*clear)(void*) = nullptr;
};

struct MapOperations {
  size_t (*count)(const void*) = nullptr;
  void* (*at)(void*, const void* a_key) = nullptr;  // makes the entry when it is missing
  void (*clear)(void*) = nullptr;
  void (*each)(const void*, void* a_context,
               void (*)(void* a_context, const void* a_key, const void* a_value)) = nullptr;
};

struct OptionalOperations {
  void* (*get)(void*) = nullptr;  // none when it holds nothing
  void* (*emplace)(void*) = nullptr;
  void (*reset)(void*) = nullptr;
};

struct ReferenceOperations {
  Object* (*get)(const void*) = nullptr;  // the shell, destroyed or not
  bool (*set)(void*, Object*) = nullptr;  // false when it is of another class
};

}  // namespace qorv
