// One object inside authored content whose class may be any that derives from T. It lies there as text, and is made
// when it is first asked for. SerializedObject keeps XML, SerializedObjectBridge JSON or XML; JSON counts where both
// are there.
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
  virtual void SetObject(const Ref<Object>& a_pObject) = 0;  // throws when it is of the wrong class
  virtual Ref<Object> GetObject() = 0;
};

// What needs no knowledge of T.
class SerializedObjectText : public Object, public ISerializedObject {
  QORV_TYPE(SerializedObjectText, Object)
 public:
  SceneObject* GetObjectOwner() const override;
  void SetObjectOwner(SceneObject* a_pOwner) override;
  void SetObject(const Ref<Object>& a_pObject) override;
  Ref<Object> GetObject() override;
  // The object's own text; empty as long as it was not made.
  std::string ToString() const override;

  virtual void SaveObject();  // nothing while the game plays
  virtual void LoadObject();

 protected:
  // Keeps the object when it is of the right class, else nothing.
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
