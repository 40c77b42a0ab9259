#pragma once
// The ids of the world. Written by tools/make-world-ids from ids.txt: change that list, not this file.

#include "engine/core/Enum.h"

namespace world {

// One part of the country.
GAME_ENUM(RegionType, int, Default, EastIndia, WestIndia, NorthIndia, SouthIndia, CentralIndia)

// A state, in the order of the menus.
GAME_ENUM(StateID, int, Default = 0, Himachal_Pradesh = 13, Haryana = 12, Punjab = 22, Uttar_Pradesh = 5,
          Rajasthan = 23, Jammu_And_Kashmir = 25, Tamil_Nadu = 1, Karnataka = 2, Kerala = 3, Andhra_Pradesh = 6,
          Telangana = 7, Bihar = 4, Jharkhand = 14, Odisha = 21, West_Bengal = 28, Assam = 8, Manipur = 17,
          Meghalaya = 18, Mizoram = 19, Nagaland = 20, Sikkim = 24, Tripura = 26, Goa = 10, Gujarat = 11,
          Chhattisgarh = 9, Maharashtra = 16, Uttarakhand = 27, Madhya_Pradesh = 15, Union_Territory = 29,
          Pondicherry = 30, Delhi = 31)

// A city.
GAME_ENUM(CityID, int, Default, Chennai, Bengaluru, Hyderabad, Kochi, Mumbai, Delhi, Kolkata, Ahmedabad, Pune,
          Chandigarh, Jammu, Srinagar, Panaji, Trivandrum, Bhubaneswar, Jhansi, Ranchi, Salem, Vellore, Kanyakumari,
          Kurnool, Warangal, Nellore, Aligarh, Jalandhar, Gwalior, Thrissur, Mangaluru, Gurugram, Kakinada, Karnal,
          Vadodara, Firozabad, Madurai, Kolhapur, Solapur, Kannur, Raipur, Tenkasi, Kodaikanal, Thrikkurnnapuzha,
          Manapparai, Dabok, Kushki, Rampur, Samlod, Gadat, Karanjade, Sadali, Kalachatla, Poovattuparamba, Attur,
          Neelekani, Murgud, Kurul, Nangaon, Bheemavaram, Chillamuru, Kuppam, Akividu, Kundram, Vaddivaada,
          KaviSuryanagar, Balichandrapur, Padmapur, Dhaurakhaman, Chadoora, Devipora, Kalanaur, PassiKandi, KalalMajra,
          TibbaTapprian, Barootha, Gotka, BagarMeo, GolnePalle, Raghavapuram, GattuIppalapalle, Aland, Beeravelli,
          Sevali, KherdaBudruk, KhadakSukene, Dunawa, Pawarjhanda, Jeerabad, Limdi, Chanderi, Seondha, Banduan,
          Tilkhoja, Chittrada, KhetaSarai, GugrapurBan, Pisangang, Vijasan, Dubhal, Chirudih, Krishnagiri, Agra,
          Kharagpur, Nagpur, Bhopal, Ongole, Tirupati, Muzaffarpur, Darbhanga, Bihar_Sharif, Bhilai, Korba, Raigarh,
          Rajkot, Bhavnagar, Jamnagar, Dharamshala, Bilaspur, Kullu, Baramulla, Udhampur, Pulwama, Bokaro, Hazaribagh,
          Deoghar, Hubli_Dharwad, Belagavi, Gulbarga, Kollam, Jabalpur, Ujjain, Rewa, Nashik, Aurangabad, Brahmapur,
          Sambalpur, Puri, Patiala, Bathinda, Hoshiarpur, Ajmer, Kota, Bikaner, Trichy_Do_Not_Use, Tirunelveli,
          Karimnagar, Khammam, Ramagundam, Allahabad, Meerut, Haldwani, Rudrapur, Kashipur, Durgapur, Bardhaman, Malda,
          Gaya, Varanasi, Darjeeling, Kalaburagi, Madikeri, Mahabaleshwar, MountAbu, Munnar, Mussoorie, Prayagraj,
          Sivagangai, Lucknow, Jaipur, Coimbatore, Visakhapatnam, Vijayawada, Goa, Mangalore, Mysore, Tiruchirappalli,
          Erode, Guntur, Eluru, Pondicherry, Tiruppur, Udaipur)

// A place of the world map: the cities with their own numbers, then roads and junctions between them.
GAME_ENUM(TerrainID, int, None, Chennai, Bengaluru, Hyderabad, Kochi, Mumbai, Delhi, Kolkata, Ahmedabad, Pune,
          Chandigarh, Jammu, Srinagar, Panaji, Trivandrum, Bhubaneswar, Jhansi, Ranchi, Salem, Vellore, Kanyakumari,
          Kurnool, Warangal, Nellore, Aligarh, Jalandhar, Gwalior, Thrissur, Mangaluru, Gurugram, Kakinada, Karnal,
          Vadodara, Firozabad, Madurai, Kolhapur, Solapur, Kannur, Raipur, Tenkasi, Kodaikanal, Thrikkurnnapuzha,
          Manapparai, Dabok, Kushki, Rampur, Samlod, Gadat, Karanjade, Sadali, Kalachatla, Poovattuparamba, Attur,
          Neelekani, Murgud, Kurul, Nangaon, Bheemavaram, Chillamuru, Kuppam, Akividu, Kundram, Vaddivaada,
          KaviSuryanagar, Balichandrapur, Padmapur, Dhaurakhaman, Chadoora, Devipora, Kalanaur, PassiKandi, KalalMajra,
          TibbaTapprian, Barootha, Gotka, BagarMeo, GolnePalle, Raghavapuram, GattuIppalapalle, Aland, Beeravelli,
          Sevali, KherdaBudruk, KhadakSukene, Dunawa, Pawarjhanda, Jeerabad, Limdi, Chanderi, Seondha, Banduan,
          Tilkhoja, Chittrada, KhetaSarai, GugrapurBan, Pisangang, Vijasan, Dubhal, Chirudih, Krishnagiri, Agra,
          Kharagpur, Nagpur, Bhopal, Ongole, Tirupati, Muzaffarpur, Darbhanga, Bihar_Sharif, Bhilai, Korba, Raigarh,
          Rajkot, Bhavnagar, Jamnagar, Dharamshala, Bilaspur, Kullu, Baramulla, Udhampur, Pulwama, Bokaro, Hazaribagh,
          Deoghar, Hubli_Dharwad, Belagavi, Gulbarga, Kollam, Jabalpur, Ujjain, Rewa, Nashik, Aurangabad, Brahmapur,
          Sambalpur, Puri, Patiala, Bathinda, Hoshiarpur, Ajmer, Kota, Bikaner, Trichy_Do_Not_Use, Tirunelveli,
          Karimnagar, Khammam, Ramagundam, Allahabad, Meerut, Haldwani, Rudrapur, Kashipur, Durgapur, Bardhaman, Malda,
          Gaya, Varanasi, Darjeeling, Kalaburagi, Madikeri, Mahabaleshwar, MountAbu, Munnar, Mussoorie, Prayagraj,
          Sivagangai, Lucknow, Jaipur, Coimbatore, Visakhapatnam, Vijayawada, Goa, Mangalore, Mysore, Tiruchirappalli,
          Erode, Guntur, Eluru, Pondicherry, Tiruppur, Udaipur, NH_1, NH_2, NH_3, NH_4, NH_5, NH_6, NH_7, NH_8, NH_9,
          NH_10, NH_11, NH_12, NH_13, NH_14, NH_15, NH_16, NH_17, NH_18, NH_19, NH_20, NH_21, NH_22, NH_23, NH_24,
          NH_25, NH_26, NH_27, NH_28, NH_29, NH_30, NH_31, NH_32, NH_33, NH_34, NH_35, NH_36, NH_37, NH_38, NH_39,
          NH_40, NH_41, NH_42, NH_43, NH_44, NH_45, NH_46, NH_47, NH_48, NH_49, NH_50, NH_51, NH_52, NH_53, NH_54,
          NH_55, NH_56, NH_57, NH_58, NH_59, NH_60, NH_61, NH_62, NH_63, NH_64, NH_65, NH_66, NH_67, NH_68, NH_69,
          NH_70, NH_71, NH_72, NH_73, NH_74, NH_75, NH_76, NH_77, NH_78, NH_79, NH_80, NH_81, NH_82, NH_83, NH_84,
          NH_85, NH_86, NH_87, NH_88, NH_89, NH_90, NH_91, NH_92, NH_93, NH_94, NH_95, NH_96, NH_97, NH_98, NH_99,
          NH_100, NH_101, NH_102, NH_103, NH_104, NH_105, NH_106, NH_107, NH_108, NH_109, NH_110, NH_111, NH_112,
          NH_113, NH_114, NH_115, NH_116, NH_117, NH_118, NH_119, NH_120, NH_121, NH_122, NH_123, NH_124, NH_125,
          NH_126, NH_127, NH_128, NH_129, NH_130, NH_131, NH_132, NH_133, NH_134, NH_135, NH_136, NH_137, NH_138,
          NH_139, NH_140, NH_141, NH_142, NH_143, NH_144, NH_145, NH_146, NH_147, NH_148, NH_149, NH_150, NH_151,
          NH_152, NH_153, NH_154, NH_155, NH_156, NH_157, NH_158, NH_159, NH_160, NH_161, NH_162, NH_163, NH_164,
          NH_165, NH_166, NH_167, NH_168, NH_169, NH_170, NH_171, NH_172, NH_173, NH_174, NH_175, NH_176, NH_177,
          NH_178, NH_179, NH_180, NH_181, NH_182, NH_183, NH_184, NH_185, NH_186, NH_187, NH_188, NH_189, NH_190,
          NH_191, NH_192, NH_193, NH_194, NH_195, NH_196, NH_197, NH_198, NH_199, NH_200, NH_201, NH_202, NH_203,
          NH_204, NH_205, NH_206, NH_207, NH_208, NH_209, NH_210, NH_211, NH_212, NH_213, NH_214, NH_215, NH_216,
          NH_217, NH_218, NH_219, NH_220, NH_221, NH_222, NH_223, NH_224, NH_225, NH_226, NH_227, NH_228, NH_229,
          NH_230, NH_231, NH_232, NH_233, NH_234, NH_235, NH_236, NH_237, NH_238, NH_239, NH_240, NH_241, NH_242,
          NH_243, NH_244, NH_245, NH_246, NH_247, Junction_1, Junction_2, Junction_3, Junction_4, Junction_5,
          Junction_6, Junction_7, Junction_8, Junction_9, Junction_10, Junction_11, Junction_12, Junction_13,
          Junction_14, Junction_15, Junction_16, Junction_17, Junction_18, Junction_19, Junction_20, Junction_21,
          Junction_22, Junction_23, Junction_24, Junction_25, Junction_26, Junction_27, Junction_28, Junction_29,
          Junction_30, Junction_31, Junction_32, Junction_33, Junction_34, Junction_35, Junction_36, Junction_37,
          Junction_38, Junction_39, Junction_40, Junction_41, Junction_42, Junction_43, Junction_44, Junction_45,
          Junction_46, Junction_47, Junction_48, Junction_49, Junction_50, Junction_51, Junction_52, Junction_53,
          Junction_54, Junction_55, Junction_56, Junction_57, Junction_58, Junction_59, Junction_60)

// The shape of a tile, by its roads.
GAME_ENUM(TerrainPrefabID, int, None, Horizontal, Vertical, TopLeftCornor, TopRightCoror, BottomLeftCornor,
          BottomRightCornor, Plus, Plus1, Plus2, Vertical1, Horizontal1, Plus3, Plus4, Vertical2, Vertical3,
          Single_Entry_Exit_1, Single_Entry_Exit_2, Single_Entry_Exit_3, Single_Entry_Exit_4, Three_Way_1, Two_Way_1,
          Single_Entry_Exit_5, Plus5, Plus6, Plus7, Single_Entry_Exit_6, BottomRightCornor1, BottomRightCornor2,
          BottomRightCornor3, BottomRightCornor4, Vertical4, BottomRightCornor5)

// A thing that can be placed on a tile. Some are found by words in their names.
GAME_ENUM(ResourceID, int, None, Tier_01Holder_01, Tier_01Holder_02, Tier_01Holder_03, Tier_02Holder_01,
          Tier_01Holder_04, Tier_02Holder_02, Tier_02Holder_03, Tier_02Holder_04, Tier_1_Props, Tier_01Holder_05,
          Tier_01Holder_06, Tier_01Holder_07, Tier_01Holder_08, Tier_01Holder_09, Tier_01Holder_10, Tier_01Holder_11,
          Tier_01Holder_12, Tier_01Holder_13, Tier_01Holder_14, Tier_01Holder_15, Tier_02Holder_05, Tier_02Holder_06,
          Tier_02Holder_07, Tier_02Holder_08, Tier_02Holder_09, Tier_02Holder_10, Tier_02Holder_11, Tier_02Holder_12,
          Tier_02Holder_13, Tier_02Holder_14, Tier_02Holder_15, Electric_Pole_with_wire, Forest_01, Farm_01, Farm_02,
          Farm_03, Mountain_01, Mountain_02, Mountain_03, Rock_01, Rock_02, Rock_03, Rock_04, Rock_05, Rock_06,
          Tier_03Holder_01, Tier_03Holder_02, Tier_03Holder_03, Tier_03Holder_04, Tier_03Holder_05, Tier_03Holder_06,
          Tier_03Holder_07, Tier_03Holder_08, Tier_03Holder_09, Tier_03Holder_010, Tier_03Holder_011, Tier_03Holder_012,
          Tier_03Holder_013, Tier_03Holder_014, Tier_03Holder_015, Tier_03Holder_016, Tier_03Holder_017,
          Tier_03Holder_018, Reststop_01, Reststop_02, Reststop_03, Fuel_Station_01, BusStand_01, BusStand_02,
          BusStand_03, Warehouse_Quarrying, Warehouse_VehicleManufacture, Warehouse_Chemical_Oil, Tier_01Holder_16,
          Tier_01Holder_17, Tier_01Holder_18, Tier_01Holder_19, Tier_01Holder_20, Tier_01Holder_21, Tier_01Holder_22,
          Tier_01Holder_23, Tier_01Holder_24, Tier_01Holder_25, Tier_01Holder_26, Tier_01Holder_27, Tier_01Holder_28,
          Tier_01Holder_29, Tier_01Holder_30, Tier_01Holder_31, Tier_01Holder_32, Tier_01Holder_33, Tier_01Holder_34,
          Tier_01Holder_35, Tier_01Holder_36, Tier_01Holder_37, Tier_01Holder_38, Tier_01Holder_39, Tier_01Holder_40,
          Metro_Station_41, Metro_Constructions_Set, Tier_01Holder_41, Tier_01Holder_42, Tier_01Holder_43,
          Tier_01Holder_44, Fuel_Station_02, Unique_building, Unique_building_1, Unique_building_2, Bus_Depot_1,
          Bus_Depot_3, Warehouse_Army, Warehouse_Army_2, Bus_Depot_2, BusStand_04, Mountain_Big_01, Mountain_Big_02,
          BusStandBuilding_01, BusStandBuiulding_02, BusStandBuiulding_03, BusStandBuiulding_04, BusStandBuiulding_05,
          BusStandBuiulding_06, Fuel_Station_Service, Fuel_Station_Wash)

// A bus stand or depot where rides begin and end.
GAME_ENUM(FactoryID, int, None, BusStand_01, BusStand_02, BusDepot_01, BusStand_03, BusStand_04, BusDepot_02,
          BusDepot_03)

// A kind of tree, bush or grass.
GAME_ENUM(TreeType, int, Low_poly_Tree_01_DNU, Low_poly_Tree_02_DNU, Low_poly_Tree_03_DNU, Low_poly_Tree_04_DNU,
          Low_poly_Tree_05_DNU, Low_poly_Tree_06_DNU, Grass_01, Grass_02_DNU, Grass_03_DNU, Grass_04_DNU, Small_Tree_01,
          Small_Tree_02, Small_Tree_03_DNU, Small_Tree_04_DNU, Medium_Tree_01, Medium_Tree_02, Medium_Tree_03_DNU,
          Medium_Tree_04_DNU, Large_Tree_01, Large_Tree_02_DNU, Large_Tree_03_DNU, Large_Tree_04_DNU,
          Residential_Tree_01, Residential_Tree_02_DNU, Mesh_Tree_01, Bush_01, Bush_02_DNU, Palm_Tree_01,
          City_Median_Bush_01, City_Median_Bush_02, City_Median_Bush_03, Grass_02, Bush_02, Banana_tree_01,
          Banana_tree_02, Banana_tree_03, Palm_Tree_02, Palm_Tree_03, Palm_Tree_04, Palm_Tree_05, Large_Tree_02,
          Large_Tree_03, Medium_Tree_03, Small_Tree_03, Small_Tree_04, Areca_tree_01, Areca_tree_02)

} // namespace world
