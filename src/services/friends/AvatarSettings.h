// The order in which avatars are offered. The text resource "AvatarSettings" lists patterns; avatars that match an
// earlier pattern come first.
#pragma once

#include <vector>

#include "platform/ports/AppSettings.h"

namespace qorv {

class AvatarSettings final : public Object, public IAppSettings {
  QORV_TYPE(AvatarSettings, Object)
 public:
  static std::string Prefix() { return "proj.Avatar"; }

  void Load() override;
  void PopulateDictionary(std::map<std::string, std::string>& a_map) override;
  std::string GroupName() const override { return "Avatar"; }
  bool IsValid() const override { return true; }
  std::string Item(const std::string& /*a_key*/) const override { return ""; }

  const std::vector<std::string>& SortingCategoryRegex() const { return m_sortingCategories; }

 private:
  std::vector<std::string> m_sortingCategories;
};

}  // namespace qorv
