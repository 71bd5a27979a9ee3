#pragma once

#include "engine/content/TemplateObject.h"

namespace qorv {

// Implements InitFromAsset for a manifest with a single list: copies the list from the authored asset. Returns false if
// the asset has another type.
template <class Manifest, class List, class Container>
bool TakeList(Manifest& a_manifest, List& a_list, TemplateObject* a_asset, List Container::* a_authored) {
  const auto* container = As<Container>(a_asset);
  if (!container) return false;
  a_list = container->*a_authored;
  a_manifest.OnPostLoad();
  return true;
}

}  // namespace qorv
