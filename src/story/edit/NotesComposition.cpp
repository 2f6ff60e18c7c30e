#include "story/edit/NotesComposition.h"

#include "engine/ui/LayoutGroup.h"

REGISTER_CLASS(NotesComposition)

void NotesComposition::SetTop(int top) {
    if (!layoutGroup) return;
    Engine::Padding padding = layoutGroup->Padding();
    padding.top = float(top);
    layoutGroup->SetPadding(padding);
}
