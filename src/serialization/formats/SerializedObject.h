// An object inside authored content whose class can be any that derives from T. It is stored as text and created at the
// first access. SerializedObject stores XML; SerializedObjectBridge stores JSON or XML, and uses JSON if both exist.
#pragma once

#include <memory>
#include <string>

#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"
#include "serialization/json/SerializerBridge.h"

namespace qorv {

class SceneObject;

class ISerializedObject {
  QORV_INTERFACE(ISerializedObject)
  virtual ~ISerializedObject() = default;
  virtual const TypeInfo& GetObjectType() const = 0;
  virtual SceneObject* GetObjectOwner() const = 0;
  virtual void SetObjectOwner(SceneObject* a_pOwner) = 0;
  virtual void SetObject(const Ref<Object>& a_pObject) = 0;  // throws WrongType if the object is of the wrong class
  virtual Ref<Object> GetObject() = 0;
};

// The parts of SerializedObject that do not depend on T.
class SerializedObjectText : public Object, public ISerializedObject {
  QORV_TYPE(SerializedObjectText, Object)
 public:
  SceneObject* GetObjectOwner() const override;
  void SetObjectOwner(SceneObject* a_pOwner) override;
  void SetObject(const Ref<Object>& a_pObject) override;
  Ref<Object> GetObject() override;
  // Returns the object's ToString(), or an empty text if the object has not been created yet.
  std::string ToString() const override;

  virtual void SaveObject();  // does nothing while the game is running
  virtual void LoadObject();

 protected:
  // Stores the object if its class fits GetObjectType(), else null.
  void Take(const Value& a_object);

  Ref<Object> m_pObject;
  std::string m_sObjectData;

 private:
  std::shared_ptr<WeakCell> m_pObjectOwner;
};

class SerializedObjectBridgeText : public SerializedObjectText {
  QORV_TYPE(SerializedObjectBridgeText, SerializedObjectText)
 public:
  void SaveObject() override;
  void LoadObject() override;

 protected:
  SerializerBridgeFormat m_format = SerializerBridgeFormat::JSON;

 private:
  std::string m_sJsonData;
};

template <class T>
class SerializedObject : public SerializedObjectText {
  QORV_GENERIC(SerializedObject, SerializedObjectText, T)
  static void DescribeType(TypeBuilder<Self>&) {}

 public:
  SerializedObject() = default;
  explicit SerializedObject(const Ref<T>& a_pObject) { SetObject(a_pObject); }
  const TypeInfo& GetObjectType() const override { return TypeOf<T>(); }
  Ref<T> Get() { return As<T>(GetObject()); }
};

template <class T>
class SerializedObjectBridge : public SerializedObjectBridgeText {
  QORV_GENERIC(SerializedObjectBridge, SerializedObjectBridgeText, T)
  static void DescribeType(TypeBuilder<Self>& type) {
    type.Property(
            "m_pObject", [](const Self& a_holder) { return const_cast<Self&>(a_holder).Get(); },
            [](Self& a_holder, const Ref<T>& a_object) { a_holder.m_pObject = a_object; })
        .InJson();
  }

 public:
  SerializedObjectBridge() = default;
  explicit SerializedObjectBridge(const Ref<T>& a_pObject) { SetObject(a_pObject); }
  const TypeInfo& GetObjectType() const override { return TypeOf<T>(); }
  Ref<T> Get() { return As<T>(GetObject()); }
};

}  // namespace qorv
