// Fills described fields from authored JSON. Everything is checked: an unknown field, class, method, asset or name, or
// a value of another kind, throws a ContentError that says where it stands.
//
//   record         {"m_delay": 0.5, "m_size": {"x": 1, "y": 2}}; "type" names its class where that may differ. A list
//                  gives the fields in their order: [1, 2]. The only field of a record can stand for it: 7 for a tid.
//   authored list  [{"type": "TimedDelay", "m_seconds": 2}, ...]: each item says its class (SerializedItems.h)
//   reference      "#Title/Label" within the tree (TreePath.h), "@Icons/hint" or "@1344760248" an asset
//   enumeration    "EPIC"; several flags as a list
//
// Files with a form of their own (materials, meshes) use it as well:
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
class MethodInfo;
class SerializedItems;
class Value;
struct ContentFile;

struct ContentError : std::runtime_error {
  using std::runtime_error::runtime_error;
  ContentError(std::string a_place, std::string a_fault)
      : runtime_error(a_place + ": " + a_fault), place(std::move(a_place)), fault(std::move(a_fault)) {}

  std::string place;  // empty: not said yet
  std::string fault;
};

// Errors of the call say where they stand: each level puts its own name before them.
[[noreturn]] void ThrowAt(std::string_view a_place, const std::exception& a_error);
template <class Call>
void AtPlace(std::string_view a_place, Call&& a_call) {
  try {
    a_call();
  } catch (const std::exception& error) {
    ThrowAt(a_place, error);
  }
}
// An element of a list. Most lists are fine, and long: only a fault makes a text of its number.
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
  // a_tree: where "#" starts.
  explicit ContentReader(SceneObject* a_tree = nullptr) : m_tree(a_tree) {}

  static Json Parse(const ContentFile& a_file);

  // Fills the fields that the JSON object names, but for the members that its reader takes himself.
  void ReadFields(const Json& a_json, Object& a_object, std::initializer_list<std::string_view> a_others = {});
  void ReadFields(const Json& a_json, const TypeInfo& a_type, void* a_address,
                  std::initializer_list<std::string_view> a_others = {});
  void Read(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName = false);
  // A field, or a part of it, that a path names.
  void ReadAt(const Json& a_json, const TreePath::Field& a_field);

  // Calls OnAfterDeserialize of all that was filled and has it, innermost first. What it throws is the file's fault.
  void Finish();

 private:
  void ReadField(const Json& a_json, const FieldInfo& a_field, void* a_object);
  void ReadInside(const Json& a_json, std::span<const FieldInfo* const> a_steps, void* a_object);
  void TellLater(Object& a_object);
  void ReadStructure(const Json& a_json, const TypeInfo& a_type, void* a_address);
  void ReadEnumeration(const Json& a_json, const TypeInfo& a_type, void* a_address);
  void ReadList(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName);
  void ReadItems(const Json& a_json, SerializedItems& a_items);
  void ReadMap(const Json& a_json, const TypeInfo& a_type, void* a_address, bool a_byName);
  Value ReadAny(const Json& a_json);
  Ref<Object> ReadReference(const Json& a_json, const TypeInfo& a_class, bool a_byName);
  Ref<Object> ReadRecord(const Json& a_json, const TypeInfo& a_class);

  SceneObject* m_tree;
  std::vector<Ref<Object>> m_toTell;
};

// An asset whose described fields are written in the file, beside an "id" and, where it may be of a derived class, a
// "type". For the forms of classes that need nothing more.
Ref<EngineObject> ReadAssetFile(const ContentFile& a_file, const TypeInfo& a_class);

// The class of that name that can be made and stands for a_base.
const TypeInfo& FindClass(const Json& a_name, const TypeInfo& a_base);

}  // namespace qorv
