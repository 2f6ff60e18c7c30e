/*
 * Keeps at most one selection mark on the board, instantiated under the selected element's host
 * and removed when that element is deselected.
 */
#include "content/play/TileSelectionMark.h"

#include "elements/DefaultTile.h"
#include "engine/objects/Scene.h"

REGISTER_CLASS(TileSelectionMark)

void TileSelectionMark::OnStart() {
    Match3BoardElement::OnAnyElementSelected.Add(this, &TileSelectionMark::HandleOnAnyElementSelected);
}

void TileSelectionMark::OnDestroy() {
    Match3BoardElement::OnAnyElementSelected.Remove(this, &TileSelectionMark::HandleOnAnyElementSelected);
}

void TileSelectionMark::HandleOnAnyElementSelected(Match3BoardElement* element, bool selected) {
    if (!selected) {
        // If another tile was selected first, the mark already hangs there and this late
        // deselection must leave it alone.
        if (shown && shown->Parent() == element->Host()) Engine::Destroy(shown);
        return;
    }
    const auto* tile = Engine::As<DefaultTile>(element);
    if (!mark || !tile || !tile->IsUserMoveable() || tile->IsDestroying()) return;
    Engine::Destroy(shown);
    shown = Engine::Instantiate(mark, element->Host());
}
