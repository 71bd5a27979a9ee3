// What can be bought, as the order service tells it, with the prices of the device's store. The list of the last run is
// there until a new one has come; items are found once the store is open.
//
//   for (const Ref<Item>& item : Catalog::Instance()->GetAllItems("Safes")) ...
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
  struct Data;  // as it is kept on the device

  static LogSubSystem& SubSys;  // of the whole store

  Catalog();
  ~Catalog() override;

  static Routine Start();  // ends when the list of the last run is there
  static void Stop();      // at the end of the program
  // The catalog counts as not loaded until the last one has ended, whatever comes of it. One waits for the other.
  void UpdateFromServer(const std::string& a_cid, ServerCatalogCallback a_statusCallback);
  void RequestSave();

  bool IsCatalogLoaded() const { return m_itemsLoaded && m_updates == 0; }
  int32_t NativeStatus() const { return m_nativeStatus; }  // of the last question for prices; 0: fine
  static inline bool DelayLoadingImages = false;           // until somebody shows them

  // Of a category; of all without one. Ordered by their positions.
  std::vector<Ref<Item>> GetAllItems(const std::string& a_category, const std::string& a_sku = {}) const;
  Item* GetItem(const std::string& a_sku) const;  // may be none
  std::vector<Ref<ItemCategory>> GetCategories() const;
  void ClearImages();

 private:
  struct Lists {
    std::vector<Ref<ItemCategory>> categories;
    std::vector<Ref<Item>> items;
    std::unordered_map<std::string, Item*> itemsBySku;
    std::vector<std::string> storeSkuList;  // what costs real money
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
  int32_t m_updates = 0;  // on their way or waiting for it
  bool m_itemsSaving = false;
  int32_t m_nativeStatus = 0;
};

}  // namespace qorv
