#include "outside/ranks/SimulatedPlayers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <set>

#include "engine/core/Random.h"
#include "engine/core/Text.h"

namespace quillon {
namespace {

struct Homeland {
  std::string_view Code;
  std::array<std::string_view, 16> FirstNames;
};

// clang-format off
constexpr Homeland Homelands[] = {
    {"DE", {"Lukas", "Marie", "Jule", "Timo", "Heike", "Moritz", "Lotte", "Uwe", "Anja", "Basti", "Frieda", "Jannik", "Sabine", "Ole", "Kathi", "Bernd"}},
    {"US", {"Ashley", "Tyler", "Megan", "Jordan", "Brooke", "Cody", "Linda", "Mason", "Tasha", "Wyatt", "Grace", "Hank", "Kayla", "Drew", "Peggy", "Logan"}},
    {"JP", {"Haruka", "Ren", "Yui", "Daiki", "Hinata", "Sota", "Mio", "Takumi", "Nanami", "Riku", "Aoi", "Shun", "Kaori", "Yuto", "Emi", "Koji"}},
    {"KR", {"Minji", "Jiho", "Seoyeon", "Hyun", "Yuna", "Doyun", "Sujin", "Taemin", "Haeun", "Junho", "Bora", "Siwoo", "Nari", "Minho", "Eunji", "Woojin"}},
    {"BR", {"Joao", "Bia", "Thiago", "Larissa", "Caio", "Duda", "Vini", "Luana", "Davi", "Gabi", "Renan", "Leti", "Edu", "Nanda", "Igor", "Carol"}},
    {"FR", {"Manon", "Remy", "Elodie", "Louis", "Margot", "Yann", "Amelie", "Jules", "Oceane", "Loic", "Colette", "Maxime", "Lou", "Gaspard", "Celine", "Luc"}},
    {"TR", {"Zeynep", "Emre", "Ece", "Burak", "Derya", "Mert", "Asli", "Ozan", "Irem", "Baris", "Melis", "Deniz", "Sena", "Kerem", "Pinar", "Arda"}},
    {"IN", {"Priya", "Arjun", "Neha", "Rohan", "Anika", "Dev", "Isha", "Kabir", "Pooja", "Vikram", "Diya", "Aarav", "Meera", "Nikhil", "Tara", "Sanjay"}},
    {"MX", {"Ximena", "Chuy", "Lupita", "Mateo", "Valeria", "Nacho", "Dani", "Beto", "Itzel", "Memo", "Regina", "Paco", "Fer", "Santi", "Marisol", "Lalo"}},
    {"GB", {"Poppy", "Alfie", "Imogen", "Callum", "Maisie", "Ollie", "Gemma", "Rhys", "Evie", "Archie", "Fiona", "Nigel", "Holly", "Ewan", "Tilly", "Harry"}},
};
// clang-format on
constexpr std::string_view Epithets[] = {"Sunny", "Lucky", "Happy", "Tiny", "Super", "Cosy", "Miss", "Its"};
constexpr std::int32_t Population = 2400, Pictures = 16;

/// Likes a day, from the keenest rival down.
constexpr std::int32_t RivalPaces[] = {235, 195, 165, 135, 115, 95, 80, 65, 50, 40, 30, 22, 15, 10};
constexpr std::int64_t HalfADay = 43'200'000;

template <class List>
const auto& DrawFrom(const List& list, Random& random) {
  return list[std::size_t(random.Int(0, std::int32_t(std::size(list))))];
}

/// Never a bare first name: with those the game itself fills up a weekly group.
std::string DrawNickname(const Homeland& homeland, Random& random) {
  const std::string_view name = DrawFrom(homeland.FirstNames, random);
  switch (random.Int(0, 5)) {
    case 0:
      return JoinText(DrawFrom(Epithets, random), name);
    case 1:
      return JoinText(name, "_", char('A' + random.Int(0, 26)));
    case 2:
      return JoinText(name, ".", char('a' + random.Int(0, 26)));
    case 3:
      return JoinText(name, random.Int(1, 30));
    default:
      return JoinText(name, random.Int(58, 100));
  }
}

/// The list goes by levels, but a player reads the likes, and his own must not look out of order there. So these people
/// earn them as he does: 27 a level up to 30, 51 up to 100 while there are friends to make happy, and then 38.
std::int32_t LikesAt(std::int32_t level) {
  return 27 * level + 24 * std::max(level - 30, 0) - 13 * std::max(level - 100, 0);
}

std::vector<SimulatedPlayer> MakeWorld() {
  Random random(Population);
  std::set<std::string> taken;
  std::vector<SimulatedPlayer> world;
  for (std::int32_t place = 1; place <= Population; ++place) {
    const Homeland& homeland = DrawFrom(Homelands, random);
    std::string name = DrawNickname(homeland, random);
    while (!taken.insert(name).second) name = DrawNickname(homeland, random);
    // A few have nearly all levels behind them, and most have just begun.
    const auto level = std::int32_t(1700 * std::exp(-std::sqrt(double(place)) / 9));
    world.push_back({.Id = JoinText("simulated-", place),
                     .Name = std::move(name),
                     .CountryCode = homeland.Code,
                     .Level = level,
                     .Likes = LikesAt(level) + random.Int(0, LikesAt(1)),
                     .Picture = random.Int(0, Pictures)});
  }
  std::ranges::sort(world, std::greater(), [](const SimulatedPlayer& p) { return std::tie(p.Level, p.Likes, p.Id); });
  return world;
}

std::int32_t LikesEarned(std::int32_t pace, std::int64_t since, std::int64_t until, Random random) {
  float likes = 0;
  for (std::int64_t session = since + random.Int(0, HalfADay); session <= until; session += HalfADay) {
    likes += float(pace) / 2 * random.Float(0.4f, 1.6f);
  }
  return std::int32_t(likes);
}

}  // namespace

const std::vector<SimulatedPlayer>& SimulatedWorld() {
  static const std::vector<SimulatedPlayer> world = MakeWorld();
  return world;
}

std::vector<SimulatedPlayer> SimulatedRivals(std::string_view groupId, std::int64_t since, std::int64_t until) {
  std::uint64_t seed = 0;
  for (const char letter : groupId) seed = seed * 131 + std::uint8_t(letter);
  Random random(seed);

  // One from each slice of the world, so that nobody comes twice.
  constexpr auto slice = Population / std::int32_t(std::size(RivalPaces));
  std::vector<SimulatedPlayer> rivals;
  for (const std::int32_t pace : RivalPaces) {
    rivals.push_back(SimulatedWorld()[rivals.size() * slice + std::size_t(random.Int(0, slice))]);
    rivals.back().Likes = LikesEarned(pace, since, until, Random(random.Bits()));
  }
  return rivals;
}

}  // namespace quillon
