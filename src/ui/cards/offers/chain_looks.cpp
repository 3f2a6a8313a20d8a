// Components for a chain of offers. The chain is a list of cards until all offers are bought. Then
// it becomes a single picture.

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/static/offers.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "ui/cards/offers/offer_card.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/assets/show_file.h"

namespace Brannick::Ui {
namespace {

// A list of offers that is as high as its content. In a popup it ends at the edge of the screen and
// can be scrolled. On a page that scrolls as a whole, it shows all offers.
class OffersView : public SceneObject {
 public:
  void OnLateUpdate() override {
    SceneObject::OnLateUpdate();
    // Once all offers are bought, the list is invisible, and a picture as high as one row is shown
    // in its place. The list must then not block touches, so that the page can be scrolled.
    const bool isShown = _group->Alpha() > 0;
    _group->SetBlocksRayCasts(isShown);
    if (!isShown) return _element->SetPreferredHeight(_row);
    float height = _offers->Height();
    const Platform::GameObject* const around = Object().Parent();
    const auto* const screen = Object().GetInParents<Platform::Canvas>();
    if (screen && !around->GetInParents<Platform::ScrollView>()) {
      const Platform::RectTransform& whole = *screen->Transform().AsRectangle();
      const Platform::Rect own = Transform().AsRectangle()->BoundsIn(whole);
      height = std::min(height, own.Y + own.Height - whole.Rect().Y - _below);
    }
    _element->SetPreferredHeight(std::max(height, 0.0F));
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_offers, _below, _row));
    fields.SameObject(FIELDS(_element, _group));
  }

 private:
  Platform::Handle<Platform::RectTransform> _offers;
  Platform::Handle<Platform::LayoutElement> _element;
  Platform::Handle<Platform::CanvasGroup> _group;
  float _below = 44;  // the space between the list and the edge of the screen
  float _row = 342;
};

// When all offers of a chain are bought, their cards form one picture together. This class shows
// one card's part of the picture.
class ChainPictureOfferBehaviourExtension : public OfferBehaviourExtension {
 public:
  void SetupExtension(const OfferPointer& offer) override {
    const uint32_t chain = offer->Template()->Data().ChainId();
    if (chain == 0) return;
    const auto section = Services().DataRoot()->OfferSectionsCache().GetOrDefault(chain, true);
    ShowFile(*_picture, section->Data().FinalImageFile());
  }

  void OnLateUpdate() override {
    OfferBehaviourExtension::OnLateUpdate();
    const auto* const section = Object().GetInParents<ChainedOffersSectionBehaviour>();
    if (!section || !_picture->Object().IsActiveInHierarchy()) return;
    Platform::RectTransform& picture = *_picture->Transform().AsRectangle();
    const Platform::RectTransform& frame = *picture.Parent()->AsRectangle();
    const Platform::Rect row = section->Grid().Transform().AsRectangle()->BoundsIn(frame);
    picture.SetSizeDelta({row.Width, frame.Height()});
    picture.SetAnchoredPosition({row.Center().X - frame.Rect().Center().X, 0});
  }

  void Describe(Platform::Fields& fields) override {
    OfferBehaviourExtension::Describe(fields);
    fields(FIELDS(_picture));
  }

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _picture;
};

const Platform::Registered<OffersView, ChainPictureOfferBehaviourExtension> registered;

}  // namespace
}  // namespace Brannick::Ui
