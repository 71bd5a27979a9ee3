// Evaluates texts with the mark-up that TemplateParser.h describes. Arguments are replaced by their values. Of each
// block of options, the one is shown that matches the number or gender of the last argument with the same index. Values
// and options may themselves contain mark-up, up to a depth of three.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class MadlibArg;
namespace TemplateParsing {
struct ParseNode;
}

class Grammar {
 public:
  static constexpr int32_t MAX_DEPTH = 3;

  Grammar();

  void ClearParams();
  // Adds an argument under the name "preKey_TOKEN", or "TOKEN" if a_preKey is empty. Copies the current value.
  void AddMadlibArg(std::string_view a_preKey, const MadlibArg& a_argument);
  // Returns the evaluated text without white space at both ends.
  std::string Parse(std::string_view a_str);

 private:
  using Node = TemplateParsing::ParseNode;
  using Text = std::optional<std::string>;  // nullopt after a syntax error

  struct Parameter {
    std::string m_options;
    Ref<MadlibArg> m_value;
  };
  struct OptionData {
    std::string m_optionText;
    std::string m_optionParams;
  };
  struct OptionBlock {
    std::vector<OptionData> m_optionList;
    int32_t m_associatedIndex;
  };
  // The state that a text shares with the texts inserted into it.
  struct Data {
    std::map<std::string, Parameter, std::less<>> m_paramList;
    std::map<int32_t, std::string> m_paramOptions;
    std::vector<OptionBlock> m_allOptions;
    size_t m_inserted = 0;  // number of characters that arguments and options have added
  };
  struct Format {
    std::string flags;
    int32_t width = -1;
    int32_t precision = 2;
  };

  Grammar(std::shared_ptr<Data> a_data, int32_t a_depth);
  bool ReserveLength(size_t a_size) const;

  std::string SubParse(std::string_view a_str) const;

  Text EvalTop(const Node& a_node);
  Text EvalIndex(const Node& a_node);
  Text EvalArgumentOrBlock(const Node& a_node);
  std::string EvalParamBlock(const Node& a_node);
  std::string EvalFormatNumber(const Node& a_node);
  std::string EvalOptionBlock(const Node& a_node);

  void AssembleFinalString();
  const OptionData* Choose(const OptionBlock& a_block) const;
  void Replace(size_t a_optionNumber, std::string_view a_optionText);

  std::shared_ptr<Data> m_data;
  const int32_t m_depth;
  std::string m_finalString;
  Format m_formatData;
  int32_t m_currentIndex = 1;
};

}  // namespace qorv
