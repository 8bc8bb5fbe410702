#pragma once
// Window: File > Define Custom Fields: the fields that the open building defines, which of them this year uses, and
// their order.
void DefineCustomFieldsCommand();
