// Caches the images of the store in memory and on the device. Saved images can be shown without a connection, and are
// only downloaded again if they have changed. Images are loaded one at a time.
//
// Removing an image from the cache does not affect objects that already use it.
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
  // Called once. The texture is null if the image could not be loaded.
  using Callback = std::function<void(const Ref<Texture>&)>;

  static void GetImage(const std::string& a_name, const std::string& a_imagePath, bool a_preferLocalAsset,
                       Callback a_callback);
  static Ref<Texture> InMemory(const std::string& a_imagePath);  // null if the image is not in memory
  static void SetImage(const std::string& a_imagePath, const Ref<Texture>& a_image);
  static void RemoveFromCache(const std::string& a_imagePath);
  static void Clear();  // pending callbacks are called with null
  static void CullUnusedImages(const std::vector<Ref<ItemCategory>>& a_categories,
                               const std::vector<Ref<Item>>& a_items);
  static void DeleteCache();  // deletes the files on the device
};

}  // namespace qorv
