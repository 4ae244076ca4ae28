/*
 * Lets a program play one phase over standard input and output. The first line printed maps each
 * tile's key to its face; then each line read is looked up among the keys, handed to `tap` by its
 * number, and answered with one line of JSON. It ends when the input does.
 */
#include "gameplay/rules/Replay.h"

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <string>

#include "engine/core/EnumNames.h"
#include "engine/core/Text.h"
#include "engine/core/json/Json.h"

namespace quillon {
namespace {

std::vector<std::string> KeysOf(const PhaseData& phase) {
  std::vector<std::string> keys;
  for (std::size_t layer = 0; layer < phase.Layers.size(); layer++) {
    for (std::size_t tile = 0; tile < phase.Layers[layer].TileItems.size(); tile++) {
      // Index counts from 1, the key from 0. The order of this list is the tile's number, so
      // `itemIds` must follow it and be as long.
      keys.push_back(JoinText(phase.Index - 1, '_', layer, '_', tile));
    }
  }
  return keys;
}

/// At once, for whoever waits for the answer before the next tap.
void PrintLine(const std::string& line) {
  std::puts(line.c_str());
  std::fflush(stdout);
}

}  // namespace

void Replay(const PhaseData& phase, std::span<const std::int32_t> itemIds, const std::function<TapAnswer(int)>& tap) {
  const std::vector<std::string> keys = KeysOf(phase);
  std::string line;
  JsonWriter ids(line);
  ids.BeginObject();
  ids.Name("ids");
  ids.BeginObject();
  for (std::size_t i = 0; i < keys.size(); i++) ids.Name(keys[i]), ids.Integer(itemIds[i]);
  ids.EndObject();
  ids.EndObject();
  PrintLine(line);

  for (std::string key; std::getline(std::cin, key);) {
    const auto tile = std::ranges::find(keys, key);
    // An unknown key is still answered.
    const TapAnswer answer = tap(tile == keys.end() ? -1 : int(tile - keys.begin()));
    line.clear();
    JsonWriter told(line);
    told.BeginObject();
    told.Name("tap"), told.Text(key);
    told.Name("accepted"), told.Bool(answer.IsAccepted);
    told.Name("tray"), told.BeginList();
    for (std::int32_t id : answer.Tray) told.Integer(id);
    told.EndList();
    told.Name("left"), told.Integer(answer.TilesLeft);
    told.Name("result"), told.Text(EnumName(answer.Result));
    told.EndObject();
    PrintLine(line);
  }
}

}  // namespace quillon
