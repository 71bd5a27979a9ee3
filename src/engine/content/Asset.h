// Base class of textures, materials, sounds, settings and everything else that is loaded from content files, except
// scene objects. Content.h loads assets, and FileForm.h declares which files a class is loaded from.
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

// A set of fields that is shared by everything that refers to it. A `.data` file holds one, of any class derived from
// DataAsset.
class DataAsset : public Asset {
  QORV_TYPE(DataAsset, Asset)
 public:
  // Creates an asset without a file, with the values of its constructor. Returns null if the class cannot be created.
  static Ref<DataAsset> Create(const TypeInfo& a_type);
  template <class T>
  static Ref<T> Create() {
    return As<T>(Create(T::StaticType()));
  }

 protected:
  DataAsset() = default;
};

// The content of a file that no other class is loaded from, such as texts, tables and binary data.
class TextResource final : public Asset {
  QORV_TYPE(TextResource, Asset)
 public:
  TextResource() = default;
  explicit TextResource(std::string a_bytes) : m_bytes(std::move(a_bytes)) {}

  const std::string& Bytes() const { return m_bytes; }
  // The bytes without a UTF-8 byte order mark.
  std::string_view Text() const;

  size_t MemoryUsed() const override;

 private:
  std::string m_bytes;
};

}  // namespace qorv
