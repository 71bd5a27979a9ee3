// The files of one place, the content folder or an opened bundle, and what was loaded from them. For Content and Bundle
// only.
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
struct ContentFile;

class AssetTable {
 public:
  using ReadFile = std::function<std::string(const std::string& a_path)>;  // throws when it cannot
  explicit AssetTable(ReadFile a_read);
  ~AssetTable();

  void AddFile(std::string a_path);
  void AddAsset(const std::string& a_address, Ref<EngineObject> a_asset);  // no address: kept only

  Ref<EngineObject> Load(const TypeInfo& a_class, std::string_view a_address);
  Ref<EngineObject> LoadFile(const TypeInfo& a_class, std::string_view a_fileName);
  // Ends everything that was loaded, also for those who still hold it.
  void EndAll();

  // What a file means by an address: looked for in the table whose file is being loaded, then in all others, the newest
  // first. So bundles renew what came with the program.
  static Ref<EngineObject> Refer(const TypeInfo& a_class, std::string_view a_address);
  // The asset that is being loaded is there, though not filled yet: files that refer back to it find it.
  static void Announce(EngineObject& a_asset);
  static bool IsLoading(const EngineObject& a_asset);

  // In all tables: drops what nobody else holds. False when there was nothing. What goes may have held others in ways
  // that nobody can see: they are free once the frame is over.
  static bool UnloadUnused();
  // Its files are gone. What is still held of its assets lives on.
  static void Leave(std::unique_ptr<AssetTable> a_table);

  // What a file of that name becomes, or a base of it.
  static const TypeInfo& ClassOf(std::string_view a_path);
  // Its path without the last ending.
  static std::string_view AddressOf(std::string_view a_path);

 private:
  // One asset that a file gives. A picture is two of them: a texture and a sprite.
  struct Slot {
    AssetTable* table;
    std::string path;
    const TypeInfo* type;  // its class, or a base of it
    const FileForm* form;  // none: made by code
    Slot* source = nullptr;
    Ref<EngineObject> asset;
    bool isLoading = false;
    int ownHolds = 0;  // references to itself in ways that nobody can see
  };
  class Usage;

  static Ref<EngineObject> Pick(const std::vector<Slot*>& a_slots, const TypeInfo& a_class);
  static Ref<EngineObject> Get(Slot& a_slot);
  static Ref<EngineObject> Make(const Slot& a_slot);
  static void TakeBack(size_t a_first);
  static int CountOwnHolds(size_t a_first);

  ReadFile m_read;
  std::vector<std::unique_ptr<Slot>> m_slots;
  std::unordered_map<std::string, std::vector<Slot*>> m_byAddress;
  std::unordered_map<std::string, std::vector<Slot*>> m_byName;  // with ending, without folder

  static std::vector<AssetTable*> s_all;
  static std::vector<Slot*> s_loading;  // the innermost last
  static std::vector<Slot*> s_loaded;   // since the outermost began
};

}  // namespace qorv
