// The base class of the three list formats, in which lists and objects are stored inside authored content: XML
// (SerializerXML), an array of lines (SerializerArray), and JSON (SerializerJSON). An instance holds one document. Save
// and SetData fill it; each call of Load creates new objects from it.
//
// PropertyList.h describes which fields are saved. If an object has methods called "OnPreLoad", "OnPostLoad",
// "OnPreSave" or "OnPostSave", they are called. References to scene objects, components and assets are written as
// "TID:" and their template id, or by name (see FieldInfo::ByName). Main thread only.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/Ref.h"
#include "foundation/types/Value.h"

namespace qorv {

class EngineObject;
class FieldInfo;
class LogSubSystem;
class SceneObject;
struct PropertyType;

class Serializer {
 public:
  static constexpr std::string_view TID_PREFIX = "TID:";
  static LogSubSystem& SubSys;

  virtual ~Serializer() = default;

  virtual std::string GetData() const = 0;
  virtual void SetData(std::string a_data) = 0;  // accepts encrypted data, too
  virtual void Save(const Value& a_object) = 0;
  virtual Value Load() = 0;

  // Load creates components on this object, and searches it for objects that are stored by name.
  void SetGameObject(SceneObject* a_gameObject);

  // Convert by the name of the format, "XML" or "SAR" (SerializerArray). On failure they return an empty Value, nullopt
  // or false.
  static Value Load(std::string a_data, std::string_view a_dataFormat);
  static std::optional<std::string> Save(const Value& a_object, std::string_view a_dataFormat);
  // The same for the file "name.format" in Folders::Files().
  static Value LoadFile(const std::string& a_fileName, const std::string& a_dataFormat);
  static bool SaveFile(const std::string& a_fileName, const Value& a_object, const std::string& a_dataFormat);

  // Creates an object or structure. For a component, returns an existing one of the owner or its active children if
  // there is one, else adds one to the owner. Returns an empty Value for a data asset that cannot be created.
  static Value MakeObject(const TypeInfo& a_type, SceneObject* a_owner);
  static void InvokeObjectFunction(const Value& a_object, std::string_view a_name);
  static int GetEngineObjectID(const EngineObject* a_object);

 protected:
  static Value GetProperty(const FieldInfo& a_field, const Value& a_object);
  // An empty value resets the field, but an object held by value keeps its content. Throws SerializerError if the value
  // is of another type.
  static void SetProperty(const FieldInfo& a_field, Value& a_object, const Value& a_value);
  // Returns the object if the field holds one by value, so that it must be filled in place. Else returns null.
  static Object* GetPlace(const FieldInfo& a_field, Value& a_object);

  static std::string WriteReference(const Value& a_asset);  // empty if the asset has no id
  static Value ReadReference(std::string_view a_text);
  static std::string GetTransformName(const Value& a_transform);
  static Value FindTransform(SceneObject* a_owner, const PropertyType& a_type, std::string_view a_name);

  // Counts the nesting depth. Throws SerializerError if it is too deep, so that a damaged text, or an object that
  // contains itself, cannot overflow the stack.
  class Nesting {
   public:
    explicit Nesting(int& a_depth);
    ~Nesting() { --m_depth; }
    Nesting(const Nesting&) = delete;
    Nesting& operator=(const Nesting&) = delete;

   private:
    int& m_depth;
  };

  Ref<SceneObject> m_gameObject;
};

}  // namespace qorv
