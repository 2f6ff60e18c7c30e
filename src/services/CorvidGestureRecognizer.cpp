/*
 * Tells taps from drags by one flag: a press clears it, a beginning drag sets it, and a click
 * reports a tap only while it is clear.
 */
#include "services/CorvidGestureRecognizer.h"

REGISTER_CLASS(CorvidGestureRecognizer)

void CorvidGestureRecognizer::OnPointerDown(const Engine::Pointer&) {
    dragDone = false;
}

void CorvidGestureRecognizer::OnBeginDrag(const Engine::Pointer& data) {
    dragDone = true;
    onDrag(data);
}

void CorvidGestureRecognizer::OnPointerClick(const Engine::Pointer& data) {
    if (!dragDone) onTap(data);
}
