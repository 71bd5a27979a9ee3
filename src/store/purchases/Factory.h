// Finds the creator of a product by the name that is used in the catalog. The creators of the store are a list in the
// asset "ItemFactory". Other creators can be stored as JSON texts.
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
    Event<> OnNameSet;  // raised when the name changes

    // Returns the created object. May return null.
    virtual Ref<Object> Create(const CreateParams& a_params) = 0;
    virtual uint32_t ID() const = 0;
    virtual void OnAfterDeserialize() {}
    virtual void OnBeforeSerialize() {}

   private:
    std::string m_name;
  };

  static Factory& ItemFactory();  // the factory of the store

  // Sets the source of assets. Call this before the first use. null: use the built-in assets.
  static void SetAssetLoader(ILoadAsset* a_assetLoader) { s_assetLoader = a_assetLoader; }
  static ILoadAsset* AssetLoader() { return s_assetLoader; }
  static Ref<Factory> CreateFactory(std::string_view a_path);  // returns an empty factory if the asset does not exist

  // Returns null if there is no creator with that name, or if it is not a T.
  template <class T>
  T* GetCreator(const std::string& a_creatorName) const {
    const auto found = m_creatorMap.find(a_creatorName);
    return found == m_creatorMap.end() ? nullptr : dynamic_cast<T*>(found->second.Get());
  }
  const std::vector<Ref<ICreator>>& AllCreators() const { return m_creatorList; }
  void Add(Ref<ICreator> a_creator);  // GetCreator then returns it instead of an earlier one with the same name

  void OnAfterDeserialize();
  void OnBeforeSerialize();  // prepares the creators for saving the asset
  std::string ToString() const override;

 private:
  static inline ILoadAsset* s_assetLoader = nullptr;

  std::vector<std::string> m_creatorStore;
  std::vector<Ref<ICreator>> m_creatorList;
  std::map<std::string, Ref<ICreator>> m_creatorMap;
};

}  // namespace qorv
