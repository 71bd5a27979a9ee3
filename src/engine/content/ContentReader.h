// Fills described fields from authored JSON. Unknown fields, classes, methods, assets and names, and values of the
// wrong type, throw a ContentError that states the position.
//
//   object         {"m_delay": 0.5, "m_size": [1, 2]}; "type" names the class where it may be a derived one
//   structure      {"x": 1, "y": 2}, or its fields in order: [1, 2]. With only one field, its value is enough: 7
//   authored list  [{"type": "TimedDelay", "m_seconds": 2}, ...]: each item names its class (SerializedItems.h)
//   reference      "#Title/Label" within the tree (TreePath.h); "@Icons/hint" or "@1344760248" for an asset
//   enumeration    "EPIC"; several flags as an array
//
// Also used for file formats that belong to a single class, such as materials and meshes:
//
//   const Json json = ContentReader::Parse(a_file);
//   ContentReader().ReadFields(json, *material, {"id"});
#pragma once

#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/TreePath.h"

namespace qorv {

class Json;
class SerializedItems;
class Value;
struct ContentFile;

struct ContentError : std::runtime_error {
  using std::runtime_error::runtime_error;
  ContentError(std::string a_place, std::string a_fault)
      : runtime_error(a_place + ": " + a_fault), place(std::move(a_place)), fault(std::move(a_fault)) {}

  std::string place;  // empty if not known yet
  std::string fault;
};

// Rethrows the error as a ContentError with a_place added in front of its position. Called on every level of a file.
[[noreturn]] void ThrowAt(std::string_view a_place, const std::exception& a_error);
template <class Call>
void AtPlace(std::string_view a_place, Call&& a_call) {
  try {
    a_call();
  } catch (const std::exception& error) {
    ThrowAt(a_place, error);
  }
}
// For an element of a list. The index is converted to text only if there is an error, since lists can be long.
template <class Call>
void AtPlace(size_t a_index, Call&& a_call) {
  try {
    a_call();
  } catch (const std::exception& error) {
    ThrowAt("[" + std::to_string(a_index) + "]", error);
  }
}

class ContentReader {
 public:
  // a_tree: the root for paths that start with "#"; null if the file contains no tree.
  explicit ContentReader(SceneObject* a_tree = nullptr) : m_tree(a_tree) {}

  static Json Parse(const ContentFile& a_file);

  // Fills the fields that the JSON object contains, except for the members in a_others, which the caller reads itself.
  void ReadFields(const Json& a_json, Object& a_object, std::initializer_list<std::string_view> a_others = {});
  void ReadFields(const Json& a_json, const TypeInfo& a_type, void* a_address,
                  std::initializer_list<std::string_view> a_others = {});
  void Read(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName = false);
  // Reads the value of the field, or of a member within it, that a_field refers to.
  void ReadAt(const Json& a_json, const TreePath::Field& a_field);

  // Calls OnAfterDeserialize on all objects that were filled, innermost first. Exceptions are reported as errors of the
  // file.
  void Finish();

 private:
  void ReadField(const Json& a_json, const FieldInfo& a_field, void* a_object);
  void ReadInside(const Json& a_json, std::span<const FieldInfo* const> a_steps, void* a_object);
  void AddFilled(Object& a_object);
  void ReadStructure(const Json& a_json, const TypeInfo& a_type, void* a_address);
  void ReadEnumeration(const Json& a_json, const TypeInfo& a_type, void* a_address);
  void ReadList(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName);
  void ReadItems(const Json& a_json, SerializedItems& a_items);
  void ReadMap(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName);
  Value ReadAny(const Json& a_json);
  Ref<Object> ReadReference(const Json& a_json, const TypeInfo& a_class, bool a_byName);
  Ref<Object> ReadRecord(const Json& a_json, const TypeInfo& a_class);

  SceneObject* m_tree;
  std::vector<Ref<Object>> m_filled;
};

// Reads an asset whose file consists of its described fields, an optional "id", and "type" if it may be of a derived
// class.
Ref<EngineObject> ReadAssetFile(const ContentFile& a_file, const TypeInfo& a_class);

// Returns the class of that name. Throws ContentError if there is none, if it cannot be created, or if it does not
// derive from a_base.
const TypeInfo& FindClass(const Json& a_name, const TypeInfo& a_base);

}  // namespace qorv
