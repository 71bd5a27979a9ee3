// Knows who makes the goods of each product that is sold: creators, by the names that the catalog uses. Those of the
// store are authored in the asset "ItemFactory", as a list; what comes from elsewhere has a small JSON text for each.
//
//   auto* creator = Factory::ItemFactory().GetCreator<Creator>(product.itemId);
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "foundation/events/Event.h"

namespace qorv {

class ILoadAsset;

class Factory final : public DataAsset {
  QORV_TYPE(Factory, DataAsset)
 public:
  class ICreator : public Object {
    QORV_TYPE(ICreator, Object)
   public:
    struct CreateParams {
      virtual ~CreateParams() = default;
    };

    const std::string& Name() const { return m_name; }
    void SetName(std::string a_name);
    Event<> OnNameSet;  // to another one

    // What it has made; may be none.
    virtual Ref<Object> Create(const CreateParams& a_params) = 0;
    virtual uint32_t ID() const = 0;
    virtual void OnAfterDeserialize() {}
    virtual void OnBeforeSerialize() {}

   private:
    std::string m_name;
  };

  static Factory& ItemFactory();  // of the store

  // From where assets come, before the first use; none: from the content that is built in.
  static void SetAssetLoader(ILoadAsset* a_assetLoader) { s_assetLoader = a_assetLoader; }
  static ILoadAsset* AssetLoader() { return s_assetLoader; }
  static Ref<Factory> CreateFactory(std::string_view a_path);  // an empty one when there is no such asset

  // None when nobody of that name is a T.
  template <class T>
  T* GetCreator(const std::string& a_creatorName) const {
    const auto found = m_creatorMap.find(a_creatorName);
    return found == m_creatorMap.end() ? nullptr : dynamic_cast<T*>(found->second.Get());
  }
  const std::vector<Ref<ICreator>>& AllCreators() const { return m_creatorList; }
  void Add(Ref<ICreator> a_creator);  // of several with one name the last counts

  void OnAfterDeserialize();
  void OnBeforeSerialize();  // before the content is written
  std::string ToString() const override;

 private:
  static inline ILoadAsset* s_assetLoader = nullptr;

  std::vector<std::string> m_creatorStore;
  std::vector<Ref<ICreator>> m_creatorList;
  std::map<std::string, Ref<ICreator>> m_creatorMap;
};

}  // namespace qorv
