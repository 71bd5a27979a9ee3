// Base of the three forms in which lists and objects lie inside authored content: XML, an array of lines, and JSON. A
// form holds one document: Save or SetData fills it, Load makes new objects from it each time.
//
// What is saved of a class is told in PropertyList.h. Objects may have methods "OnPreLoad", "OnPostLoad", "OnPreSave"
// and "OnPostSave", which are called by name. Scene objects, components and assets are never written themselves but as
// "TID:" and their template id. For the main thread.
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
  virtual void SetData(std::string a_data) = 0;  // also enciphered data
  virtual void Save(const Value& a_object) = 0;
  virtual Value Load() = 0;

  // Components are made on this object while loading, and what is stored by name is found below it.
  void SetGameObject(SceneObject* a_gameObject);

  // By the name of a form, "XML" or "SAR". What goes wrong gives none or false.
  static Value Load(std::string a_data, std::string_view a_dataFormat);
  static std::optional<std::string> Save(const Value& a_object, std::string_view a_dataFormat);
  // The same with a file of the program's own folder, "name.format".
  static Value LoadFile(const std::string& a_fileName, const std::string& a_dataFormat);
  static bool SaveFile(const std::string& a_fileName, const Value& a_object, const std::string& a_dataFormat);

  // A new object or structure; none for a data asset that cannot be made. A component that the owner or something
  // active below it has already is taken instead.
  static Value MakeObject(const TypeInfo& a_type, SceneObject* a_owner);
  static void InvokeObjectFunction(const Value& a_object, std::string_view a_name);
  static int GetEngineObjectID(const EngineObject* a_object);

 protected:
  static Value GetProperty(const FieldInfo& a_field, const Value& a_object);
  // None empties the field. Throws SerializerError when the value is of another type.
  static void SetProperty(const FieldInfo& a_field, Value& a_object, const Value& a_value);
  // The object that is a member by value and is filled where it lies; else none.
  static Object* GetPlace(const FieldInfo& a_field, Value& a_object);

  static std::string WriteReference(const Value& a_asset);  // empty when it has no id
  static Value ReadReference(std::string_view a_text);
  static std::string GetTransformName(const Value& a_transform);
  static Value FindTransform(SceneObject* a_owner, const PropertyType& a_type, std::string_view a_name);

  // Counts how deep a reader or writer is. A damaged text, or an object that contains itself, must not exhaust the
  // stack: too deep throws SerializerError.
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
