#pragma once
#include <optional>
#include <vector>

#include "devtools/editor/DesignRules.h"
#include "engine/ui/Image.h"
#include "events/CommonEvents.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class LevelCreatorScene;

/// The designer's hand on the board. It outlines what the next click would place and frames the selected tiles; a press
/// that has placed a tile goes on placing while it is dragged.
class BoardCursor : public MorvelSubscriber, public IEventReceiver<CommonEvents::TileGenerated> {
 public:
  Ref<Image> Outline;
  Ref<Object> FrameTemplate;
  Color FreeColor = White, TakenColor = White;
  using Members = Fields<Field<&BoardCursor::Outline>, Field<&BoardCursor::FrameTemplate>,
                         Field<&BoardCursor::FreeColor>, Field<&BoardCursor::TakenColor>>;

  void OnStarted() override;
  void OnStep() override;

 private:
  void OnEvent(CommonEvents::TileGenerated e) override;

  /// In cells, from the first point.
  Vec2 MouseOnGrid() const;
  /// Lays a picture over so many tiles, of which the upper left one is on that cell.
  void Cover(Object& picture, const GridData& cell, GridStep tiles) const;
  void ShowOutline() const;
  void FrameSelection();
  void GoOnWithStroke();

  struct Stroke {
    GridData First;  ///< all its tiles are in line with this one, however the hand trembles
    Vec2 Last;
  };

  Ref<LevelCreatorScene> scene_;
  std::vector<Ref<Object>> frames_;
  std::optional<Stroke> stroke_;
};

}  // namespace quillon
