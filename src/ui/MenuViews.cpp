#include "ui/MenuViews.h"

static const RegisterComponent<TextImgCommonMono> lists;
static const RegisterComponent<CommonMenuMono> tab;
static const RegisterComponent<BagMenuMono> bagTab;
