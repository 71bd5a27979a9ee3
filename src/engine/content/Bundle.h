// A packed content folder that is shipped with the program or downloaded later. Created by qorv_pack.
//
// Format, with all numbers in four bytes, little-endian: "QAB1"; the CRC-32 of everything that follows; the number of
// files; for each file its path, template id (0: none), packed size and full size; then the files as zlib streams.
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
  // Returns null if the bytes are damaged and stores the reason in a_error. It contains "CRC Mismatch" if the checksum
  // is wrong.
  static Ref<Bundle> Open(std::string a_bytes, std::string* a_error = nullptr);
  static Ref<Bundle> OpenFile(const std::string& a_path, std::string* a_error = nullptr);

  struct File {
    std::string path;  // "Icons/hint.png"
    int32_t id = 0;
    std::string bytes;
  };
  static std::string Write(const std::vector<File>& a_files);

  ~Bundle() override;

  // Loads an asset by its file name with ending, such as "hint.png". Returns null if there is no such asset or the
  // bundle is unloaded.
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

  // The scenes of this bundle. Scenes can load them by name while the bundle is loaded.
  const std::vector<std::string>& SceneNames() const { return m_scenes; }

  // Releases the files of the bundle. Assets that were loaded from it stay alive (Keep) or are destroyed even if they
  // are still referenced (Destroy). Does nothing if the bundle is already unloaded.
  enum class Taken { Keep, Destroy };
  void Unload(Taken a_taken);
  bool Loaded() const { return m_assets != nullptr; }

  // Search all loaded bundles. Used by Content.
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
  std::unique_ptr<AssetTable> m_assets;  // null once unloaded

  static std::vector<Bundle*> s_loaded;
};

}  // namespace qorv
