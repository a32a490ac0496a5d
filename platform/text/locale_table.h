// What the platform knows of each locale, in the order of their numbers.
#pragma once

#include <windef.h>

namespace platform {

struct LocaleData {
    LCID locale;
    WORD country;
    bool isMetric;
    char decimalSeparator;
    WORD ansiCodePage;
};

inline constexpr LocaleData localeTable[] = {
    {0x0401, 966, true, '.', 1256},  // ar-SA
    {0x0402, 359, true, ',', 1251},  // bg-BG
    {0x0403, 34, true, ',', 1252},   // ca-ES
    {0x0404, 886, true, '.', 950},   // zh-TW
    {0x0405, 420, true, ',', 1250},  // cs-CZ
    {0x0406, 45, true, ',', 1252},   // da-DK
    {0x0407, 49, true, ',', 1252},   // de-DE
    {0x0408, 30, true, ',', 1253},   // el-GR
    {0x0409, 1, false, '.', 1252},   // en-US
    {0x040A, 34, true, ',', 1252},   // es-ES_tradnl
    {0x040B, 358, true, ',', 1252},  // fi-FI
    {0x040C, 33, true, ',', 1252},   // fr-FR
    {0x040D, 972, true, '.', 1255},  // he-IL
    {0x040E, 36, true, ',', 1250},   // hu-HU
    {0x040F, 354, true, ',', 1252},  // is-IS
    {0x0410, 39, true, ',', 1252},   // it-IT
    {0x0411, 81, true, '.', 932},    // ja-JP
    {0x0412, 82, true, '.', 949},    // ko-KR
    {0x0413, 31, true, ',', 1252},   // nl-NL
    {0x0414, 47, true, ',', 1252},   // nb-NO
    {0x0415, 48, true, ',', 1250},   // pl-PL
    {0x0416, 55, true, ',', 1252},   // pt-BR
    {0x0418, 40, true, ',', 1250},   // ro-RO
    {0x0419, 7, true, ',', 1251},    // ru-RU
    {0x041A, 385, true, ',', 1250},  // hr-HR
    {0x041B, 421, true, ',', 1250},  // sk-SK
    {0x041D, 46, true, ',', 1252},   // sv-SE
    {0x041E, 66, true, '.', 874},    // th-TH
    {0x041F, 90, true, ',', 1254},   // tr-TR
    {0x0421, 62, true, ',', 1252},   // id-ID
    {0x0422, 380, true, ',', 1251},  // uk-UA
    {0x0423, 375, true, ',', 1251},  // be-BY
    {0x0424, 386, true, ',', 1250},  // sl-SI
    {0x0425, 372, true, ',', 1257},  // et-EE
    {0x0426, 371, true, ',', 1257},  // lv-LV
    {0x0427, 370, true, ',', 1257},  // lt-LT
    {0x0429, 98, true, '/', 1256},   // fa-IR
    {0x042A, 84, true, ',', 1258},   // vi-VN
    {0x042D, 34, true, ',', 1252},   // eu-ES
    {0x0438, 298, true, ',', 1252},  // fo-FO
    {0x043E, 60, true, '.', 1252},   // ms-MY
    {0x0456, 34, true, ',', 1252},   // gl-ES
    {0x046F, 299, true, ',', 1252},  // kl-GL
    {0x0801, 964, true, '.', 1256},  // ar-IQ
    {0x0804, 86, true, '.', 936},    // zh-CN
    {0x0807, 41, true, '.', 1252},   // de-CH
    {0x0809, 44, true, '.', 1252},   // en-GB
    {0x080A, 52, true, '.', 1252},   // es-MX
    {0x080C, 32, true, ',', 1252},   // fr-BE
    {0x0810, 41, true, '.', 1252},   // it-CH
    {0x0813, 32, true, ',', 1252},   // nl-BE
    {0x0814, 47, true, ',', 1252},   // nn-NO
    {0x0816, 351, true, ',', 1252},  // pt-PT
    {0x081A, 381, true, ',', 1250},  // sr-Latn-CS
    {0x081D, 358, true, ',', 1252},  // sv-FI
    {0x0C01, 20, true, '.', 1256},   // ar-EG
    {0x0C04, 852, true, '.', 950},   // zh-HK
    {0x0C07, 43, true, ',', 1252},   // de-AT
    {0x0C09, 61, true, '.', 1252},   // en-AU
    {0x0C0A, 34, true, ',', 1252},   // es-ES
    {0x0C0C, 1, true, ',', 1252},    // fr-CA
    {0x0C1A, 381, true, ',', 1251},  // sr-Cyrl-CS
    {0x1001, 218, true, ',', 1256},  // ar-LY
    {0x1004, 65, true, '.', 936},    // zh-SG
    {0x1007, 352, true, ',', 1252},  // de-LU
    {0x1009, 1, true, '.', 1252},    // en-CA
    {0x100A, 502, true, '.', 1252},  // es-GT
    {0x100C, 41, true, ',', 1252},   // fr-CH
    {0x1401, 213, true, ',', 1256},  // ar-DZ
    {0x1404, 853, true, '.', 950},   // zh-MO
    {0x1407, 423, true, '.', 1252},  // de-LI
    {0x1409, 64, true, '.', 1252},   // en-NZ
    {0x140A, 506, true, ',', 1252},  // es-CR
    {0x140C, 352, true, ',', 1252},  // fr-LU
    {0x1801, 212, true, ',', 1256},  // ar-MA
    {0x1809, 353, true, '.', 1252},  // en-IE
    {0x180A, 507, true, '.', 1252},  // es-PA
    {0x1C01, 216, true, ',', 1256},  // ar-TN
    {0x1C09, 27, true, ',', 1252},   // en-ZA
    {0x1C0A, 1, true, '.', 1252},    // es-DO
    {0x2001, 968, true, '.', 1256},  // ar-OM
    {0x200A, 58, true, ',', 1252},   // es-VE
    {0x2401, 967, true, '.', 1256},  // ar-YE
    {0x240A, 57, true, ',', 1252},   // es-CO
    {0x2801, 963, true, '.', 1256},  // ar-SY
    {0x280A, 51, true, '.', 1252},   // es-PE
    {0x2C01, 962, true, '.', 1256},  // ar-JO
    {0x2C0A, 54, true, ',', 1252},   // es-AR
    {0x3001, 961, true, '.', 1256},  // ar-LB
    {0x300A, 593, true, ',', 1252},  // es-EC
    {0x3401, 965, true, '.', 1256},  // ar-KW
    {0x3409, 63, true, '.', 1252},   // en-PH
    {0x340A, 56, true, ',', 1252},   // es-CL
    {0x3801, 971, true, '.', 1256},  // ar-AE
    {0x380A, 598, true, ',', 1252},  // es-UY
    {0x3C01, 973, true, '.', 1256},  // ar-BH
    {0x3C0A, 595, true, ',', 1252},  // es-PY
    {0x4001, 974, true, '.', 1256},  // ar-QA
    {0x4009, 91, true, '.', 1252},   // en-IN
    {0x400A, 591, true, ',', 1252},  // es-BO
    {0x440A, 503, true, '.', 1252},  // es-SV
    {0x4809, 65, true, '.', 1252},   // en-SG
    {0x480A, 504, true, '.', 1252},  // es-HN
    {0x4C0A, 505, true, '.', 1252},  // es-NI
    {0x500A, 1, true, '.', 1252},    // es-PR
    {0x540A, 1, false, '.', 1252},   // es-US
};

}  // namespace platform
