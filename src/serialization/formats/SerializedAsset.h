// An object that is loaded from a text asset. The asset is named by its path, which must end with ".xml" or ".json".
#pragma once

#include <string>

#include "foundation/types/Describe.h"
#include "foundation/types/Value.h"

namespace qorv {

class LogSubSystem;

class ISerializedAsset {
  QORV_INTERFACE(ISerializedAsset)
  virtual ~ISerializedAsset() = default;
  virtual const TypeInfo& GetBaseType() const = 0;
  virtual const std::string& GetAssetName() const = 0;
  virtual void SetAssetName(std::string a_sAssetName) = 0;
  virtual Ref<Object> GetAsset() = 0;
  virtual void SetAsset(const Ref<Object>& a_pObject) = 0;  // throws WrongType if the object is of the wrong class
  virtual void Reset() = 0;
  virtual bool Load() = 0;
};

// The parts of SerializedAsset that do not depend on T.
class SerializedAssetText : public Object, public ISerializedAsset {
  QORV_TYPE(SerializedAssetText, Object)
 public:
  static LogSubSystem& SubSys;

  const std::string& GetAssetName() const override { return m_sAssetName; }
  void SetAssetName(std::string a_sAssetName) override { m_sAssetName = std::move(a_sAssetName); }
  Ref<Object> GetAsset() override;
  void SetAsset(const Ref<Object>& a_pAsset) override;
  void Reset() override;
  // Returns true if an asset is available afterwards. If the text is not valid XML or JSON, an asset that was loaded or
  // set earlier is kept. Returns false without a name or a text.
  bool Load() override;

 private:
  void OnPostLoad();
  void Decode(const std::string& a_text);
  void Take(const Value& a_object);

  std::string m_sAssetName;
  Ref<Object> m_pAsset;
};

template <class T>
class SerializedAsset : public SerializedAssetText {
  QORV_GENERIC(SerializedAsset, SerializedAssetText, T)
  static void DescribeType(TypeBuilder<Self>&) {}

 public:
  const TypeInfo& GetBaseType() const override { return TypeOf<T>(); }
  template <class U = T>
  Ref<U> Get() {
    return As<U>(GetAsset());
  }

 protected:
  SerializedAsset() = default;
};

// The folder of the authored assets, which depends on whether asset bundles are enabled.
struct SerializedAssetConstants {
  static const std::string& AssetFolder();
};

}  // namespace qorv
