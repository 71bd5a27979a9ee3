// Base of what is authored in files or made in their place: textures, materials, sounds, data. See Content.h for
// loading, and FileForm.h for how a class says which files it is made from.
#pragma once

#include <string>
#include <string_view>

#include "engine/scene/EngineObject.h"

namespace qorv {

class Asset : public EngineObject {
  QORV_TYPE(Asset, EngineObject)
 protected:
  Asset() = default;
};

// A record of settings that many share: a `.data` file holds one, of any class derived from this.
class DataAsset : public Asset {
  QORV_TYPE(DataAsset, Asset)
 public:
  // One without a file, with what its constructor sets. None when the class cannot be made.
  static Ref<DataAsset> Create(const TypeInfo& a_type);
  template <class T>
  static Ref<T> Create() {
    return As<T>(Create(T::StaticType()));
  }

 protected:
  DataAsset() = default;
};

// A file that nothing else is made from: texts, tables, and bytes for whoever knows them.
class TextResource final : public Asset {
  QORV_TYPE(TextResource, Asset)
 public:
  TextResource() = default;
  explicit TextResource(std::string a_bytes) : m_bytes(std::move(a_bytes)) {}

  const std::string& Bytes() const { return m_bytes; }
  // Without the mark that some editors put before UTF-8.
  std::string_view Text() const;

  size_t MemoryUsed() const override;

 private:
  std::string m_bytes;
};

}  // namespace qorv
