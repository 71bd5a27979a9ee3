// The files of the content folder or of one bundle, and the assets that were loaded from them. Content has one, and
// each Bundle has one.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/scene/EngineObject.h"

namespace qorv {

class FileForm;

class AssetTable {
 public:
  using ReadFile = std::function<std::string(const std::string& a_path)>;  // throws if the file cannot be read
  explicit AssetTable(ReadFile a_read);
  ~AssetTable();

  void AddFile(std::string a_path);
  // An asset without an address is kept alive, but cannot be found.
  void AddAsset(const std::string& a_address, Ref<EngineObject> a_asset);

  Ref<EngineObject> Load(const TypeInfo& a_class, std::string_view a_address);
  Ref<EngineObject> LoadFile(const TypeInfo& a_class, std::string_view a_fileName);
  // Destroys all loaded assets, even if they are still referenced.
  void DestroyAll();

  // Resolves an address in a content file. Searches the table whose file is being loaded first, then all tables from
  // the newest to the oldest, so that bundles can replace assets that came with the program.
  static Ref<EngineObject> Resolve(const TypeInfo& a_class, std::string_view a_address);
  // Registers the asset that is being loaded before its fields are filled, so that files which refer back to it can
  // find it.
  static void RegisterLoading(EngineObject& a_asset);
  static bool IsLoading(const EngineObject& a_asset);

  // Unloads the unreferenced assets of all tables. Returns false if there were none. Unloaded assets may release
  // further ones at the end of the frame, so callers repeat this until it returns false.
  static bool UnloadUnused();
  // Removes the table from use. Its assets stay alive as long as they are referenced.
  static void Retire(std::unique_ptr<AssetTable> a_table);

  // The class, or a base class, of the asset that is loaded from a file of that name.
  static const TypeInfo& ClassOf(std::string_view a_path);
  // The path without its last ending.
  static std::string_view AddressOf(std::string_view a_path);

 private:
  // One asset. A file can have several: a picture is loaded as a texture and as a sprite.
  struct Slot {
    AssetTable* table;
    std::string path;
    const TypeInfo* type;  // the class of the asset, or a base class
    const FileForm* form;  // null if the asset was created by code
    Slot* source = nullptr;
    Ref<EngineObject> asset;
    bool isLoading = false;
    // References outside of described fields, by itself and by assets that were loaded for it.
    int ownReferences = 0;
  };
  class Usage;

  static Ref<EngineObject> Pick(const std::vector<Slot*>& a_slots, const TypeInfo& a_class);
  static Ref<EngineObject> Get(Slot& a_slot);
  static Ref<EngineObject> Make(const Slot& a_slot);
  static void DestroyFailed(size_t a_first);
  static int CountOwnReferences(size_t a_first);

  ReadFile m_read;
  std::vector<std::unique_ptr<Slot>> m_slots;
  std::unordered_map<std::string, std::vector<Slot*>> m_byAddress;
  std::unordered_map<std::string, std::vector<Slot*>> m_byName;  // by file name with ending, without folder

  static std::vector<AssetTable*> s_all;
  static std::vector<Slot*> s_loading;  // the assets that are being loaded, the innermost last
  static std::vector<Slot*> s_loaded;   // everything loaded since the outermost Get began
};

}  // namespace qorv
