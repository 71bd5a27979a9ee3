// The window of the console: an input field with a history, the list of commands, filtered by the input, and a log of
// inputs, results and messages.
//
// The filter matches letters in their order: "agd" matches "AddGold". If only one command matches, the input runs it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/input/IQorvUIFocus.h"
#include "console/CSRCommandProcessor.h"
#include "engine/routines/Routine.h"
#include "ui/console/CSRGui.h"

namespace qorv {

class Label;
class ScreenRect;
class ScrollBar;
class ScrollView;
class TextInput;

// A row in the list of commands.
class CSRCommandEntry final : public Component {
  QORV_TYPE(CSRCommandEntry, Component)
 public:
  CSRCommandEntry() = default;

  std::string Name;
  std::string Info;  // for example "AddGold : Int32::amount : <amount>"
  CSRCommandProcessor::Command Command;
};

class CSRCommandsView final : public CSRGui, public IQorvUIFocus {
  QORV_TYPE(CSRCommandsView, CSRGui)
 public:
  static constexpr const char* CSR_HISTORY_KEY = "CSR_hist";  // key in Preferences
  static constexpr const char* CSR_HISTORY_DELIM = "\r";
  static constexpr int32_t MAX_COUNT_TO_SAVE = 20;

  CSRCommandsView();
  ~CSRCommandsView() override;

  void OnNewMessage(const std::string& a_msg) override;
  void PopulateCSRLogs(const std::vector<std::string>& a_msgs) override;

  // --- Controls ---
  void OnSubmitButton();
  void OnEraseButton();
  void OnUpButton();
  void OnDownButton();
  void OnClearButton();
  void OnCloseButton() { CloseWindow(); }
  void CloseUI(bool /*a_force*/) override { CloseWindow(); }
  void OnCommandsTabButton();
  void OnInputTabButton();
  void OnInputValueChanged(const std::string& a_input);
  void OnInputEndEdit(const std::string& a_input);

  void SubmitInput(const std::string& a_input);
  SceneObject* CreateLogEntry(const std::string& a_text);
  static std::string GetResultTest(const CSRCommandProcessor::CommandResult& a_result);
  // Sets the name, the command and the info text of a_entry, which may be null. Returns the description of the command
  // without its name.
  static std::string SetInfoField(const CSRCommandProcessor::Command& a_command, CSRCommandEntry* a_entry);
  void FilterCommandList(const std::string& a_input);
  void CloseWindow();
  // Types a_command and a space into the input field, so that the player can add the arguments.
  Routine WaitForEntry(std::string a_command);

  void OnCreated() override;

 private:
  Routine NextFrameRoutine();
  Routine ScrollLogsToEnd();
  void ResizeColumns();
  void CreateCommandsList();
  void CreateCommandObject(const CSRCommandProcessor::Command& a_command);
  void OnCommandButton(CSRCommandEntry* a_entry);
  void SetTab(const Ref<ScreenRect>& a_tab);
  void Focus();
  void SetInput(const std::string& a_text);
  void ShowHistory(int32_t a_step);
  void LoadHistory();
  void SaveHistory() const;
  static void ClearTransform(const Ref<ScreenRect>& a_component);

  // Set by the .tree file.
  Ref<ScrollView> m_logsScrollRect;  // contains either m_contentLogs or m_contentCommands
  Ref<ScreenRect> m_contentLogs;
  Ref<ScreenRect> m_contentCommands;
  Ref<SceneObject> m_csrLogEntryPrefab;
  Ref<SceneObject> m_csrCommandEntryPrefab;
  Ref<ScrollBar> m_logsScrollBar;
  Ref<Label> m_argInfoField;
  Ref<TextInput> m_inputField;
  Ref<Label> m_textInput;
  int32_t m_minButtonWidth = 300;

  Ref<CSRCommandEntry> m_lastFilteredSingleLogEntry;  // the only matching entry, or the tapped one
  std::vector<std::string> m_commandHistory;
  int32_t m_commandHistoryIndex = 0;  // equal to the size of the history: a new input
  RoutineHandle m_scrolling;
};

}  // namespace qorv
