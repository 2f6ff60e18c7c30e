/*
 * On start, gives the referenced sprite to the object's image, and keeps the object active only if
 * the reference yields a sprite.
 */
#include "services/bundles/BundlePicture.h"

#include "engine/drawing/Sprite.h"
#include "engine/register/Register.h"
#include "engine/ui/Image.h"
#include "services/bundles/AssetBundleAssetReferenceExtensions.h"

REGISTER_CLASS(BundlePicture)

void BundlePicture::OnStart() {
    using namespace AssetBundleManagerPackage::Runtime::AssetBundleAssetReferenceExtensions;
    auto* sprite = As<Engine::Sprite>(picture);
    if (auto* image = Get<Engine::Image>(); image && sprite) image->SetSprite(sprite);
    Host()->SetActive(sprite != nullptr);
}
