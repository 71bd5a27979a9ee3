// Settings of the UI framework, read from the text resource "UIConfigSettings". Its lines are: the number of property
// lines, the property lines ("ui.Speed = 2"), the template ids of the modal LoadingOverlay, the non-modal
// LoadingOverlay and the message box, and a list of loading screens ("17,18"). Other code reads them from
// ApplicationSettings by keys such as "ui.MessageBoxTID".
#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/ports/AppSettings.h"

namespace qorv {

class UISettings final : public Object, public IAppSettings {
  QORV_TYPE(UISettings, Object)
 public:
  static constexpr const char* SETTINGS_FILE = "UIConfigSettings";
  static std::string Prefix() { return "ui"; }

  void Load() override;
  void PopulateDictionary(std::map<std::string, std::string>& a_map) override;
  std::string GroupName() const override { return "UI"; }
  bool IsValid() const override { return m_isValid; }
  std::string Item(const std::string& a_key) const override;

  int32_t LoadingOverlayModalTID() const { return m_loadingOverlayModalTID; }
  int32_t LoadingOverlayNonModalTID() const { return m_loadingOverlayNonModalTID; }
  int32_t MessageBoxTID() const { return m_messageBoxTID; }
  const std::vector<int32_t>& LoadingScreenTIDs() const { return m_loadingScreenTIDs; }

  // Returns the id stored under "ui.NAME", or 0.
  static int32_t ReadTID(const char* a_name);

 private:
  using Lines = std::vector<std::string>;
  void ReadProperties(const Lines& a_lines, size_t a_first, size_t a_count);
  void ReadTIDs(const Lines& a_lines, size_t a_first);

  std::map<std::string, std::string> m_defaults;
  int32_t m_loadingOverlayModalTID = 0;
  int32_t m_loadingOverlayNonModalTID = 0;
  int32_t m_messageBoxTID = 0;
  std::vector<int32_t> m_loadingScreenTIDs;
  bool m_isValid = false;
};

}  // namespace qorv
