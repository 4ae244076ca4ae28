/*
 * Turns the text of a recipe into designs and back, and builds boards from them. ReadDesigns cuts
 * the text into lines; ReadDesign and ReadPart then eat a line from the front, and whatever is
 * left over makes it invalid. MakeLevel and LayOut both go through PileUp, so a level and the
 * layout by which it is measured are built from the same parts in the same way.
 */
#include "Design.h"

#include <charconv>
#include <cstdlib>
#include <stdexcept>

#include "Pile.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

/// A number at the beginning of a text, which it leaves.
bool TakeNumber(std::string_view& text, int& number) {
  // A minus is taken, but no plus and no leading blank. If there is no number, text and number
  // both stay as they were.
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  text.remove_prefix(std::size_t(end - text.data()));
  return error == std::errc();
}

bool Skip(std::string_view& text, char letter) {
  if (!text.starts_with(letter)) return false;
  text.remove_prefix(1);
  return true;
}

bool ReadPart(std::string_view text, Part& part) {
  const std::size_t end = std::min(text.find_first_of(":^_~/%@<"), text.size());
  part.Shape = text.substr(0, end);
  text.remove_prefix(end);
  bool isRight = !part.Shape.empty();
  // Marks may be absent but must come in this order, as each is tried once: of "cat^1:2" the ":2"
  // is left over, and the part is refused. After an error reading goes on, and isRight remembers
  // it.
  if (Skip(text, ':')) isRight &= TakeNumber(text, part.Layers) && part.Layers >= 1 && part.Layers <= 20;
  if (Skip(text, '^')) isRight &= TakeNumber(text, part.Rise) && part.Rise >= 0 && part.Rise <= 20;
  if (Skip(text, '_')) isRight &= TakeNumber(text, part.Skirt) && part.Skirt >= 0 && part.Skirt <= 20;
  if (Skip(text, '~')) isRight &= TakeNumber(text, part.LeanX) && Skip(text, ',') && TakeNumber(text, part.LeanY);
  isRight &= std::abs(part.LeanX) <= 1 && std::abs(part.LeanY) <= 1;
  // Stays 0 without the mark, which is Ends::None; a written "/0" is refused.
  int ends = 0;
  if (Skip(text, '/')) isRight &= TakeNumber(text, ends) && ends >= 1 && ends <= int(Ends::InTurns);
  part.OnTop = Ends(ends);
  if (Skip(text, '%')) isRight &= TakeNumber(text, part.Fullness);
  if (Skip(text, '@')) isRight &= TakeNumber(text, part.X) && Skip(text, ',') && TakeNumber(text, part.Y);
  isRight &= std::abs(part.X) < BoardColumns && std::abs(part.Y) < BoardRows;
  part.IsMirrored = Skip(text, '<');
  return isRight && text.empty();
}

bool ReadDesign(std::string_view line, Design& design) {
  if (!TakeNumber(line, design.Level) || !Skip(line, ' ') || !TakeNumber(line, design.Faces)) return false;
  if (Skip(line, '!')) design.Type = LevelData::LevelType::Hard;
  if (Skip(line, '!')) design.Type = LevelData::LevelType::SuperHard;
  while (Skip(line, ' ')) {
    const std::string_view part = line.substr(0, line.find(' '));
    line.remove_prefix(part.size());
    // Two blanks in a row, or one at the end, give an empty part, which ReadPart refuses for want
    // of a shape.
    if (!ReadPart(part, design.Parts.emplace_back())) return false;
  }
  return line.empty() && !design.Parts.empty();
}

Pile PileUp(const Design& design, const Shapes& shapes) {
  Pile pile;
  for (const Part& part : design.Parts) {
    const Shape shape = shapes.Find(part.Shape);
    pile.Put(part, part.IsMirrored ? shape.Mirrored() : shape);
  }
  pile.MakeEven();
  return pile;
}

}  // namespace

std::vector<Design> ReadDesigns(std::string_view text) {
  std::vector<Design> designs;
  // Blank lines and those with # count too, so the number in the error is that of the line in the
  // text.
  for (int number = 1; !text.empty(); number++) {
    const std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (line.empty() || line.starts_with('#')) continue;
    if (!ReadDesign(line, designs.emplace_back())) {
      throw std::runtime_error(JoinText("line ", number, " is no level: ", line));
    }
  }
  return designs;
}

// Leaves out what has its default, and keeps the order of marks that ReadPart needs: a mirrored
// cat of two layers at -6,8 becomes "cat:2@-6,8<".
std::string WriteDesign(const Design& design) {
  std::string text = JoinText(design.Level, ' ', design.Faces);
  if (design.Type == LevelData::LevelType::Hard) text += "!";
  if (design.Type == LevelData::LevelType::SuperHard) text += "!!";
  for (const Part& part : design.Parts) {
    text += JoinText(' ', part.Shape);
    if (part.Layers != 1) text += JoinText(':', part.Layers);
    if (part.Rise != 0) text += JoinText('^', part.Rise);
    if (part.Skirt != 0) text += JoinText('_', part.Skirt);
    if (part.LeanX != 0 || part.LeanY != 0) text += JoinText('~', part.LeanX, ',', part.LeanY);
    if (part.OnTop != Ends::None) text += JoinText('/', int(part.OnTop));
    if (part.Fullness != 100) text += JoinText('%', part.Fullness);
    if (part.X != 0 || part.Y != 0) text += JoinText('@', part.X, ',', part.Y);
    if (part.IsMirrored) text += '<';
  }
  return text;
}

LevelCreateData MakeLevel(const Design& design, const Shapes& shapes) {
  LevelCreateData level;
  level.LevelData.emplace();
  level.LevelData->Level = design.Level;
  level.LevelData->PhaseList.push_back(PileUp(design, shapes).Phase());
  level.LevelData->Type = design.Type;
  level.LevelData->LevelCoin = 20 * level.GetStarCount();
  level.CurrentLayer = level.CurrentPhase = 1;
  level.TotalItemCounts = {design.Faces};
  level.UpdateVersionString = "LDS001_001";
  level.CreationTimeStamp = LevelCreateData::MadeByRecipe;
  return level;
}

// Faces and type play no part here, so designs that differ only in them get the same places.
BoardLayout LayOut(const Design& design, const Shapes& shapes) { return BoardLayout(PileUp(design, shapes).Places()); }

}  // namespace quillon
