// A packed folder of content, as it ships with the program or is downloaded later. qorv_pack writes them.
//
// Format, numbers in four bytes, the lowest first: "QAB1", the CRC-32 of all that follows; the number of files, and of
// each its path, template id (0: none), packed and full length; the files as zlib streams, one after the other.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/routines/Operation.h"
#include "engine/scene/EngineObject.h"

namespace qorv {

class AssetTable;
struct ContentFile;

class Bundle final : public Object {
  QORV_TYPE(Bundle, Object)
 public:
  // None when the bytes are damaged; a_error then says why. Its text holds "CRC Mismatch" when they are not those that
  // were written.
  static Ref<Bundle> Open(std::string a_bytes, std::string* a_error = nullptr);
  static Ref<Bundle> OpenFile(const std::string& a_path, std::string* a_error = nullptr);

  struct File {
    std::string path;  // "Icons/hint.png"
    int32_t id = 0;
    std::string bytes;
  };
  static std::string Write(const std::vector<File>& a_files);

  ~Bundle() override;

  // By the file's own name with its ending: "hint.png". None when there is no such asset, and once it is unloaded.
  Ref<EngineObject> Load(const TypeInfo& a_class, std::string_view a_fileName);
  template <class T>
  Ref<T> Load(std::string_view a_fileName) {
    return As<T>(Load(T::StaticType(), a_fileName));
  }
  Ref<Operation> LoadLater(const TypeInfo& a_class, std::string a_fileName);
  template <class T>
  Ref<Operation> LoadLater(std::string a_fileName) {
    return LoadLater(T::StaticType(), std::move(a_fileName));
  }

  // They can be loaded by name as long as the bundle is.
  const std::vector<std::string>& SceneNames() const { return m_scenes; }

  // What was taken from it lives on, or ends for everybody. A second call does nothing.
  enum class Taken { Keep, Destroy };
  void Unload(Taken a_taken);
  bool Loaded() const { return m_assets != nullptr; }

  // Among all bundles that are loaded; for Content.
  static bool FindScene(const std::string& a_name, ContentFile& a_file);
  static std::string FindPath(int32_t a_id);

 private:
  struct Packed {
    size_t offset;
    uint32_t packedLength;
    uint32_t length;
  };

  explicit Bundle(std::string a_bytes);
  std::string Read(const std::string& a_path) const;

  std::string m_bytes;
  std::map<std::string, Packed> m_files;
  std::map<int32_t, std::string> m_ids;
  std::vector<std::string> m_scenes;
  std::unique_ptr<AssetTable> m_assets;  // none once unloaded

  static std::vector<Bundle*> s_loaded;
};

}  // namespace qorv
