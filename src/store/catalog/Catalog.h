// The items that the order service sells, with prices from the device's store. The catalog of the last run is used
// until a new one has been loaded. Items can only be found while the store is open.
//
//   for (const Ref<Item>& item : Catalog::Get().GetAllItems("Safes")) ...
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/routines/Routine.h"
#include "platform/instances/Singleton.h"

namespace qorv {

class Item;
class ItemCategory;
class LogSubSystem;
class TaskProcessor;

class Catalog final : public Singleton<Catalog> {
  QORV_TYPE(Catalog, Singleton<Catalog>)
 public:
  using ServerCatalogCallback = std::function<void(bool a_isSuccessful)>;
  struct Data;  // saved on the device

  static LogSubSystem& SubSys;  // used by the whole store

  Catalog();
  ~Catalog() override;

  static Routine Start();  // finishes when the catalog of the last run is loaded
  static void Stop();      // call this when the program ends
  // Loads a new catalog. Several updates run one after another. IsCatalogLoaded returns false until the last one has
  // finished, even if it fails.
  void UpdateFromServer(const std::string& a_cid, ServerCatalogCallback a_statusCallback);
  void RequestSave();

  bool IsCatalogLoaded() const { return m_itemsLoaded && m_updates == 0; }
  // Result of the last price request to the device's store; 0: success.
  int32_t NativeStatus() const { return m_nativeStatus; }
  static inline bool DelayLoadingImages = false;  // if true, images are only loaded when they are shown

  // Returns the items of a category, or all items if a_category is empty, sorted by their position.
  std::vector<Ref<Item>> GetAllItems(const std::string& a_category, const std::string& a_sku = {}) const;
  Item* GetItem(const std::string& a_sku) const;  // may be null
  std::vector<Ref<ItemCategory>> GetCategories() const;
  void ClearImages();

 private:
  struct Lists {
    std::vector<Ref<ItemCategory>> categories;
    std::vector<Ref<Item>> items;
    std::unordered_map<std::string, Item*> itemsBySku;
    std::vector<std::string> storeSkuList;  // items that cost real money
  };
  struct NativeAnswer;

  static Routine GetCatalogFromServer(Ref<Catalog> a_self, std::string a_cid, ServerCatalogCallback a_statusCallback);
  static Routine UpdateLists(Ref<Catalog> a_self, Data& a_data);
  static Routine AskNativeStore(Ref<Catalog> a_self, std::shared_ptr<NativeAnswer> a_answer);
  int32_t Merge(const NativeAnswer& a_answer);
  static Routine SaveCurrentCatalog(Ref<Catalog> a_self);

  Lists m_lists;
  Ref<TaskProcessor> m_processTasks;
  bool m_itemsLoaded = false;
  int32_t m_updates = 0;  // number of updates that are running or waiting
  bool m_itemsSaving = false;
  int32_t m_nativeStatus = 0;
};

}  // namespace qorv
