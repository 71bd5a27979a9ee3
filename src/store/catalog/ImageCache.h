// The pictures of what the store sells: in memory by their addresses, and as copies on the device, so that they can be
// shown without a connection and are fetched again only when they have changed. One is loaded at a time.
//
// A picture that leaves the cache stays with whoever shows it.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class Item;
class ItemCategory;
class Texture;

struct ImageCache {
  // Called once, with none when there is no picture.
  using Callback = std::function<void(const Ref<Texture>&)>;

  static void GetImage(const std::string& a_name, const std::string& a_imagePath, bool a_preferLocalAsset,
                       Callback a_callback);
  static void SetImage(const std::string& a_imagePath, const Ref<Texture>& a_image);
  static void RemoveFromCache(const std::string& a_imagePath);
  static void Clear();  // who waits for one gets none
  static void CullUnusedImages(const std::vector<Ref<ItemCategory>>& a_categories,
                               const std::vector<Ref<Item>>& a_items);
  static void DeleteCache();  // on the device
};

}  // namespace qorv
